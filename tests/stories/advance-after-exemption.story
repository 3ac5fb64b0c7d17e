# An advance was invoiced while the customer was exempt: who delivers his order afterwards hears that its goods still are.
today 31/03/2026
begin in counter
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
press Condizioni
fill Aliquota IVA: N3.5
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 100
cell 1 IVA: N3.5
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
cell 1 IVA: N3.5
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 1
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
press Condizioni
fill Aliquota IVA:
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Gabbiano
keys F6
press Evadi
see La merce tiene quella dell'acconto
keys Return
cell 1 IVA: N3.5
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Ordini > Evasione degli ordini
pick Genera documenti o movimenti: Sì
press Evadi
press Avvia
see Ordini che tengono l'aliquota IVA della loro fattura di acconto: 1.
