# In January a paper is asked for a period of both years, or for a day of the other one. Each year has its own rows: those of December were missing
# from the movements since December, and those of January from January's stock.
steps refused since December
    choose #
    fill Data dal: 01/12/2026
    press Stampa
    see La data viene prima dell'esercizio in cui lavori
    close
today 31/12/2026
begin in moved
quit
today 15/01/2027
start again MOVED
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
do refused since December: Contabilità > Partitari
do refused since December: Magazzino > Elenco dei movimenti
choose Contabilità > Bilancio di verifica
pick Saldi: Tra due date
fill Data dal: 01/12/2026
press Stampa
see La data viene prima dell'esercizio in cui lavori
close

choose Archivi > Cambia esercizio
choose Magazzino > Schede degli articoli
fill al: 31/01/2027
press Stampa
see La data viene dopo l'esercizio in cui lavori
close
choose Magazzino > Giacenze e valorizzazione
fill Giacenze al: 15/01/2027
press Stampa
see La data viene dopo l'esercizio in cui lavori
