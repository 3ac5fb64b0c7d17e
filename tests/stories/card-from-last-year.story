# In January somebody wants an article's card from March on. Those rows are in the other year: here, December's stock stood below March's date, and
# nothing seemed to have moved since.
today 31/12/2026
begin in moved
quit
today 15/01/2027
start again MOVED
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
choose Magazzino > Schede degli articoli
fill Data dal: 11/03/2026
press Stampa
see La data viene prima dell'esercizio in cui lavori
close
choose Archivi > Cambia esercizio
choose Magazzino > Schede degli articoli
fill Articolo da: TAZ
fill Data dal: 11/03/2026
press Stampa
press Avvia
printed TAZ | Tazzine | 70,00
printed Totale | 43,00
