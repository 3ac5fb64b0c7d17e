# Whoever asks a customer outside the Union for Italian VAT is told before the invoice is saved. Once his card has the
# exemption, his draft is asked about, and takes it when he is typed again; a rate that somebody has typed stays.
today 12/01/2026
steps invoice
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: Bibite Ticino
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
begin in counter
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Ragione sociale: Bibite Ticino SA
pick Nazione: Svizzera
press Condizioni
fill Pagamento: BB30
keys Ctrl+S Escape
do invoice
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
fill-cell 2 IVA: 10
keys Ctrl+S
see esce dall'Unione europea
picture outside
press Salva così
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Ticino
press Modifica
press Condizioni
fill Aliquota IVA: N3.1
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Ticino
press Modifica
see Macinacaffè, da 22 a N3.1
keys Escape
cell 1 IVA: 22
fill Cliente: Bibite Ticino
see Dalla nuova scheda: IVA
cell 1 IVA: N3.1
cell 2 IVA: 10
fill-cell 2 IVA: N3.1
keys Ctrl+S
see Salvato
do invoice
cell 1 IVA: N3.1
keys Ctrl+S
see Salvato

# What comes back was invoiced at 10 %: that VAT is given back, and asked of nobody.
press Modifica
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: -1
fill-cell 2 IVA: 10
keys Ctrl+S
see Salvato
