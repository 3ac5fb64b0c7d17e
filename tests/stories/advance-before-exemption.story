# An advance was invoiced with VAT before the customer became exempt: his goods keep its code, or it couldn't come off.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 100
fill-cell 1 IVA: 22
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 1
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
press Condizioni
fill Aliquota IVA: N3.5
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Gabbiano
keys F6
press Evadi
see La merce tiene quella dell'acconto
keys Return
fill Tipo: FT
cell 1 IVA: 22

# Another customer by a slip, and the right one again
fill Cliente: C00003
see L'ordine è di un altro cliente
press Continua
fill Cliente: C00002
cell 1 IVA: 22
fill-cell 1 Quantità: 5
press Spese e acconti
field Prima fattura di acconto/Imponibile: 100,00
press Righe
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre

# The rest finds nothing to deduct
choose Ordini > Ordini clienti
open Gabbiano
keys F6
press Evadi
not see La merce tiene quella dell'acconto
cell 1 IVA: N3.5
keys Escape
press Abbandona
quit
