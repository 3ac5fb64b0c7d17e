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
start again
choose Archivi > Clienti e fornitori
open Aurora
# he may have books of his own all the same
close
close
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
quit
