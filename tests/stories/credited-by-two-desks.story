# Two desks credit one invoice. The first is still asked about its price when the other one saves: the cups come back once.
today 20/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 6
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
open the network
at anna
start --client
press È la stessa
steps credit
    choose Vendite > Documenti di vendita
    open FT 1
    keys Ctrl+D
    fill Tipo: NC
    cell 1 Quantità: 6
do credit
fill-cell 1 Prezzo: 20
keys Ctrl+S
see al posto di
at server
do credit
keys Ctrl+S
see Salvato
at anna
press Torna la merce
see un altro utente ha preso la stessa merce
keys Return
not see Salvato
keys Ctrl+S
see Tazzine: della fattura restano da accreditare 0 CF, e qui sono 6 CF
press Salva così
see Torna anche la merce?
press Torna la merce
see Salvato
