# A deposit that was paid on a pro forma stands there alone: it outlives the year's documents.
today 10/12/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: PF
fill Cliente: C00002
fill Da ordine n.: 1
press Spese e acconti
fill Caparra: 300
keys F9 Return Return Escape
see Confermato
quit
today 08/01/2027
start again COUNTER
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
choose Archivi > Cambia esercizio
choose Vendite > Elenco dei documenti
pick Documenti: Tutti
pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
press Stampa
press Stampa ed elimina
press Avvia
see La sua caparra non è ancora detratta
press OK
press OK
keys Escape
keys Escape
choose Ordini > Ordini clienti
open 927
press Modifica
press Spese e acconti
fill Caparra: 300
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Elenco dei documenti
pick Documenti: Tutti
pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
press Stampa
press Stampa ed elimina
press Avvia
see Documenti eliminati: 1.
