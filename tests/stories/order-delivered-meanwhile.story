# A colleague has delivered the same order meanwhile: Return doesn't deliver it twice.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 3
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
open the network
at anna
start --client
press È la stessa
steps note
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill Da ordine n.: 1
do note
at server
do note
keys Ctrl+S
see Salvato
at anna
seconds pass 1
keys Ctrl+S
see Nel frattempo un altro utente ha evaso o corretto lo stesso ordine
keys Return
not see Salvato
keys Ctrl+S
press Salva così
see Salvato
