# Every line of the menus opens its window, F1 says something there, a list shows an empty card, and prints and jobs run.
today 12/03/2026
start
press Avanti
fill Ragione sociale: Emilia Forniture
press Avanti
press Avanti
press Avanti
fill Nome dell'archivio: PROVA
press Avanti
press Avanti
press Avanti
press Conferma
walk Archivi
walk Contabilità
walk Vendite
walk Ordini
walk Magazzino
walk Manutenzione
choose Manutenzione > Utenti
press OK
press Nuovo
keys Escape
close
