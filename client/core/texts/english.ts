/*
 * Joins four tables of English texts into one flat object, looked up by key.
 */
import header from './english/header.json'
import mainscreen from './english/mainscreen.json'
import screens from './english/screens.json'
import stdHome from './english/stdHome.json'

/**
 * Where two tables share a key, the later spread wins.
 */
export const texts = { ...screens, ...header, ...mainscreen, ...stdHome }
