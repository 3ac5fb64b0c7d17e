# The page that leads to all others in the archive's file is overwritten: taken apart, it comes back with everything.
today 31/03/2026
seed booked
damage first page of BOOKED
start again BOOKED
see non è un archivio di Norvo
press OK
file ~/.local/share/norvo/BOOKED/BOOKED.SOLV | ~/.local/share/norvo/BOOKED/BOOKED_exp
choose Manutenzione > Esplodi e implodi un archivio…
see impostazione che attiva le parole chiave
press OK
see L'archivio imploso
press Crea e apri
see per ora entra chiunque
press OK
choose Contabilità > Bilancio di verifica
press Stampa
press Avvia
printed Totale generale | 5.703,66 | 5.703,66
close
close
choose Archivi > Clienti e fornitori
see Hotel Gabbiano
quit
