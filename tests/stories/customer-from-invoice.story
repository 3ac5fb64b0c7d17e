# Who calls without being a customer yet becomes one from within his invoice.
today 12/03/2026
begin in shop
choose Vendite > Documenti di vendita
keys Ctrl+N
focus Cliente
keys F4
press Nuovo
fill Ragione sociale: Trattoria Nuova
keys Ctrl+S
see Salvato
keys Escape Escape
focus Cliente
keys F4
see Trattoria Nuova
keys Return
see Documenti di vendita
see Trattoria Nuova
keys Return
see Fattura · Trattoria Nuova
caret 1 Articolo
keys F4
see Zucchero
keys Escape Escape
press Abbandona

# Nobody sells to a supplier.
keys Ctrl+N
type in
keys F4
see Integrazioni
not see Ingrosso
keys Escape Escape
press Abbandona
quit
