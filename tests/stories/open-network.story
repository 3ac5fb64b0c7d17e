# The network is opened to one archive at a time: the next one stays closed to others until somebody agrees.
seed preset
begin in emilia
at anna
start --client
press È la stessa
see tiene l'archivio per sé
press OK
at server
open the network
choose Manutenzione > Utenti collegati
see La rete è aperta e le parole chiave non sono attive
press Chiudi
at anna
choose Archivi > Apri archivio…
choose Archivi > Clienti e fornitori
open Aurora
quit

at server
quit
start again PRESET
seconds pass 1
see finora non per l'archivio PRESET
see entra nell'archivio come amministratore
picture open-network
press Annulla
at anna
start again --client
see tiene l'archivio per sé
press OK
at server
choose Manutenzione > Utenti collegati
see Si collega solo chi usa questo computer
quit

# The answer is kept
start again PRESET
seconds pass 1
choose Archivi > Clienti e fornitori
not see finora non per
quit
start again EMILIA
seconds pass 1
choose Manutenzione > Utenti collegati
see La rete è aperta
quit
