# In January somebody still works on the old year. His order takes the next number of that year, and its last day: two orders of 15 January were number 2.
steps order
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: #
    fill-cell 1 Quantità: 1
    keys F9 Return Escape
today 28/12/2026
begin in counter
choose Ordini > Ordini clienti
do order: TAZ
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
quit
today 15/01/2027
start again COUNTER
choose Archivi > Cambia esercizio
choose Ordini > Ordini clienti
do order: ZUC
choose Archivi > Chiudi tutte le finestre
choose Archivi > Cambia esercizio
choose Ordini > Ordini clienti
do order: MAC
do order: POSA
keys Escape
row 3: 31/12/2026 OC 2
row 5: 15/01/2027 OC 2
