# In a text file, which has a place for each letter, a total stands under the figures that it sums up.
today 31/03/2026
begin in booked
choose Contabilità > Bilancio di verifica
press Stampa
file ~/balance.txt
keys Alt+N
pick Tipo di file: Testo
press Avvia
written balance.txt: Totale Crediti tributari                          484,09                          484,09
quit
