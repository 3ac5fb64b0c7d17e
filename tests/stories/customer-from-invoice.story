# Who calls without being a customer yet becomes one from within his invoice.
today 12/03/2026
begin in shop
choose Vendite > Documenti di vendita
keys Ctrl+N
focus Cliente
type Trattoria Nuova
keys F4
press Nuovo
field Ragione sociale: Trattoria Nuova
grey Precedente
picture customer-from-invoice
keys Ctrl+S
focus Cliente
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

# The same while another customer's card is open, and after a supplier was written; Down leads from the text to the rows.
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Codice: F
fill Ragione sociale: Molino Verdi
keys Ctrl+S
see Salvato
choose Vendite > Documenti di vendita
keys Ctrl+N F4
type zzz
keys Return
see Nessuna scheda trovata con "zzz". Nuovo ne crea una
press Nuovo
fill Ragione sociale: Osteria Vecchia
keys Ctrl+S
focus Cliente
see Osteria Vecchia
fill Cliente:
keys Shift+Tab F4 Down Down Return
see Hotel Gabbiano
keys Escape
press Abbandona
quit
