# Cloth goes to a job that is ordered at a lump sum, and the month's invoices come before the job's: they leave it to
# that one, however late it is.
today 31/03/2026
steps close
    choose Archivi > Chiudi tutte le finestre
steps invoices
    do close
    choose Vendite > Fatturazione differita e stampa in serie
    fill Data delle fatture: #
    press Stampa
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 4000
keys F9 Return Escape
see Confermato
do close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
keys F9 Return Return Escape
see Da fatturare
do invoices: 31/03/2026
see Questa merce fa parte di un lavoro a corpo
press Sì, aspetta
see Non c'è nessun documento di trasporto da fatturare
keys Return

# Three months later
quit
today 30/06/2026
start again COUNTER
choose Ordini > Ordini clienti
open Gabbiano
press Evadi…
press Evadi
fill Tipo: FT
fill-cell 1 Prezzo: 1000
keys Ctrl+S
see Fa parte di questo lavoro?
press Sì
press È una parte
see Salvat
