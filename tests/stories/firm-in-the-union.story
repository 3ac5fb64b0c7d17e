# A firm in another country of the Union pays its VAT there: whoever asks it for ours is told before the invoice is saved.
today 20/03/2026
steps invoice
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: maribor
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
steps rate
    choose Archivi > Chiudi tutte le finestre
    choose Archivi > Clienti e fornitori
    open Svetila Maribor
    press Modifica
    press Condizioni
    fill Aliquota IVA: #
    keys Ctrl+S
    see Salvat
begin in counter
choose Archivi > Clienti e fornitori
keys Ctrl+N
type C
keys Tab
type Svetila Maribor
keys Tab
pick Nazione: Slovenia
fill Partita IVA: 50223054
press Condizioni
fill Pagamento: BB30
keys Ctrl+S
see Salvat
do invoice
keys Ctrl+S
see non paga l'IVA italiana
picture union
keys Return
fill-cell 1 IVA: N3.2
keys Ctrl+S
see Salvato

# Its card says so for the next ones, or that it isn't registered for such sales.
do rate: N3.2
do invoice
keys Ctrl+S
see Salvato
do rate: 22
do invoice
keys Ctrl+S
see Salvato
