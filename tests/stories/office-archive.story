# A new colleague works in the office's archive: the first start asks, the next ones know.
begin in emilia
open the network
at anna
start
click Lavora nell'archivio dell'ufficio
picture office-archive
press Avanti
press È la stessa
choose Archivi > Clienti e fornitori
open Aurora
quit
share archives
seed preset
start again
choose Archivi > Clienti e fornitori
open Aurora
# another file opens for once
also start PRESET
choose Archivi > Clienti e fornitori
see Autofatture
not see Aurora
close
choose Archivi > Apri archivio…
press Torna in ufficio
choose Archivi > Clienti e fornitori
open Aurora
choose Archivi > Chiudi tutte le finestre
# where he stays if his own can't be made
make file .local/share/norvo/Anna Neri: un file con quel nome
choose Manutenzione > Configurazione guidata…
press Avanti
fill Ragione sociale: Anna Neri
press Avanti
press Avanti
press Avanti
press Avanti
press Avanti
press Avanti
press Conferma
see Non è stato possibile procedere
keys Return
press Annulla
choose Archivi > Clienti e fornitori
open Aurora
quit
start again
choose Archivi > Clienti e fornitori
open Aurora
close
close
# and he may have books of his own for good
choose Manutenzione > Configurazione guidata…
press Avanti
fill Ragione sociale: Anna Neri
press Avanti
press Avanti
press Avanti
press Avanti
press Avanti
press Avanti
press Conferma
choose Manutenzione > Aziende
row 1: Anna Neri
close
# which stay open when no office answers any more
at server
quit
at anna
choose Manutenzione > Configurazione guidata…
click Lavora nell'archivio dell'ufficio
press Avanti
see Non trovo nessun server
keys Return
press Annulla
choose Manutenzione > Aziende
row 1: Anna Neri
quit
