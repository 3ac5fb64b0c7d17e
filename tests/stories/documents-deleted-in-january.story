# In January, December's documents are deleted in the year that they are of: in the new one the list asked twice
# whether they may go for good, and left them all without a word.
today 28/12/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
close
close
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
quit
today 15/01/2027
start again COUNTER
choose Vendite > Elenco dei documenti
pick Documenti: Tutti
pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
fill al: 31/12/2026
press Stampa
see La data viene prima dell'esercizio in cui lavori
close
choose Archivi > Cambia esercizio
choose Vendite > Elenco dei documenti
pick Documenti: Tutti
pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
fill al: 31/12/2026
press Stampa
press Stampa ed elimina
press Avvia
see Documenti eliminati: 1
