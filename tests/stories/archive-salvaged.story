# A customer's card can't be read any more: the archive is taken apart without opening it, and comes back with all others.
today 31/03/2026
seed booked
damage in BOOKED: DBCF C00002
start again BOOKED
choose Archivi > Chiudi archivio
file ~/.local/share/norvo/BOOKED/BOOKED.SOLV | ~/.local/share/norvo/BOOKED/BOOKED_exp
choose Manutenzione > Esplodi e implodi un archivio…
see questo non si può leggere
see Clienti e fornitori C00002
not see C00001
picture missing
press OK
see L'archivio imploso
written _expl_err.log: Clienti e fornitori C00002
press Crea e apri
press Lascia com'è
choose Archivi > Clienti e fornitori
see Bar Aurora
not see Hotel Gabbiano
close
choose Contabilità > Bilancio di verifica
press Stampa
press Avvia
printed Totale generale | 5.703,66 | 5.703,66
close
close
# who goes back to the card that he was typing is told where the archive is that was made meanwhile
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Ragione sociale: Neri
file ~/.local/share/norvo/BOOKED/BOOKED_exp/_Tam_.NORV
keys Ctrl+O
see è stato imploso
keys Return
press Torna alla scheda
see non è stato aperto
see BOOKED-ripreso-2
press OK
field Ragione sociale: Neri
press Annulla
press Abbandona
# once more, into the same folder, and with Ctrl into a folder of files in place of a single one
choose Archivi > Chiudi archivio
file ~/.local/share/norvo/BOOKED/BOOKED.SOLV | ~/.local/share/norvo/BOOKED/BOOKED_exp
choose Manutenzione > Esplodi e implodi un archivio…
see BOOKED_exp c'è già
keys Shift+Tab Ctrl+Return
see Clienti e fornitori C00002
keys Ctrl+Return
see BOOKED_exp/_Tam_
see BOOKED-ripreso-3
press Crea e apri
press Lascia com'è
choose Archivi > Clienti e fornitori
see Bar Aurora
quit
# who leaves the first question is asked whether he wants the second half alone
start again BOOKED
choose Manutenzione > Esplodi e implodi un archivio…
see già esplosa
keys Escape
quit
