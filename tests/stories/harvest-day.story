# A farmer pays at the harvest. The day that is typed on his delivery notes is that of their invoice; a note with
# another day has its own, and what comes back is taken off one that bears it.
today 31/03/2026
steps note of
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00001
    fill Pagamento: BBDATA
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
steps due on
    press Scadenze
    fill-cell 1 Scadenza: #
steps issue
    keys F9 Return Return Escape
    see Da fatturare
begin in counter
choose Archivi > Clienti e fornitori
open C00001
press Modifica
press Condizioni
pick Raggruppa DdT: Sì
keys Ctrl+S
do note of: 3
do due on: 30/09/2026
do issue
do note of: 1
keys F9
press Salva così
keys Return Return Escape
see Da fatturare
do note of: 2
do due on: 30/09/2026
do issue
do note of: 2
fill Causale: RESC
press Cliente
pick Da fatturare: Sì
do issue
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
press Crea le fatture
keys Return
choose Contabilità > Scadenzari e partite
pick Prospetto: Scadenzario clienti
press Stampa
press Avvia
printed 30/04/2026 | 2 | 231,80
printed 30/09/2026 | 1 | 695,40
