# The month's invoice has taken off what came back. Whoever credits all of it has that on it already, and isn't told to take it off again.
today 20/03/2026
steps deliver
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
steps issue
    keys F9 Return Return Escape
    see Da fatturare
begin in counter
choose Archivi > Clienti e fornitori
open C00002
press Modifica
press Condizioni
pick Raggruppa DdT: Sì
keys Ctrl+S
see Salvat
do deliver: 3
do issue
do deliver: -1
do issue
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open FT
keys Ctrl+D
fill Tipo: NC
field Imponibile: 380,00
keys Ctrl+S
see Salvato

# Without its row it would be credited twice.
press Modifica
to-cell 4 Articolo
keys Ctrl+E
keys Ctrl+S
see della fattura restano da accreditare 2 PZ, e qui sono 3 PZ
