/** Two customers' applications were named before their schools had a code. */
const customers = new Map([
  ['palvorette', 'QX'],
  ['borell', 'ZB'],
])

/** The school whose own application this is: "com.orbilane.grn" is that of GRN. */
export function schoolCodeFromAppId(id: string): string | undefined {
  const customer = id.split('.')[2]
  return customer && (customers.get(customer) ?? customer.toUpperCase())
}
