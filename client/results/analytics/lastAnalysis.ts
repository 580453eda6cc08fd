import type { AnalysisRequest } from '../../../contract/results/analytics.ts'
import { groundLData } from '../../core/service/deviceStore.ts'

const type = 'clsanalytics'

/** The device keeps what was analysed last, and not what came of it: marks are corrected. */
export const keepAnalysis = (request: AnalysisRequest) => groundLData.replace({ type }, { type, request })

export const lastAnalysis = (): AnalysisRequest | undefined => groundLData.findOne({ type })?.request
