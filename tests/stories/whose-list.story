# A list of new parties that doesn't say whose they are: a hasty key brings none in.
today 31/03/2026
begin in counter
make file ditte.csv: Codice|Ragione sociale;901|Ferramenta Blu;902|Gomme Verdi
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/ditte.csv
press Importa
press Avvia
see Che cosa sono?
keys Return
see Schede importate: 0, Errori: 0
keys Return
file ~/ditte.csv
press Importa
press Avvia
keys Escape
see Schede importate: 0, Errori: 0
keys Return
file ~/ditte.csv
press Importa
press Avvia
press Fornitori
see Schede importate: 2, Errori: 0
