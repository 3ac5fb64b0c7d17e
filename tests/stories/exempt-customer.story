# The wrong customer was exempt from VAT: his rows follow the right one, and the card says so.
today 12/03/2026
begin in counter
choose Archivi > Clienti e fornitori
open Hotel Gabbiano
press Modifica
press Condizioni
fill Aliquota IVA: N3.5
fill Trasporto: 12
fill Pagamento: BB30
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
cell 1 IVA: N3.5
fill Cliente: C00003
field Totale: 463,60
see Dalla nuova scheda: Trasporto, IVA.
