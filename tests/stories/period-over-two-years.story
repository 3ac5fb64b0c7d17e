# In January a paper is asked for a period of both years, or for a day of the other one. Each year has its own rows: those of December were missing
# from the movements since December, and those of January from January's stock.
steps refused over both years
    choose #
    fill Data dal: 01/12/2026
    fill al: 31/01/2027
    press Stampa
    see La data viene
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
do refused over both years: Contabilità > Partitari
do refused over both years: Magazzino > Elenco dei movimenti
choose Contabilità > Bilancio di verifica
pick Saldi: Tra due date
fill Data dal: 01/12/2026
press Stampa
see La data viene prima dell'esercizio in cui lavori
close

choose Archivi > Cambia esercizio
do refused over both years: Magazzino > Schede degli articoli
choose Magazzino > Giacenze e valorizzazione
fill Giacenze al: 15/01/2027
press Stampa
see La data viene dopo l'esercizio in cui lavori
