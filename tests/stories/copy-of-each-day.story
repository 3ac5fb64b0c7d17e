# Where Norvo stays open for days, as on the computer that keeps the archive, each day that changed something has its copy.
today 09/03/2026
begin in counter
open the network
at anna
start --client
press È la stessa
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Ragione sociale: Forno Neri
keys Ctrl+S Escape
close
quit
at server
seconds pass 86400
seconds pass 60
written *.sqzz: Forno Neri

# A day on which nobody writes needs none, also while a colleague's program is open.
at anna
start again --client
choose Archivi > Clienti e fornitori
at server
seconds pass 86400
seconds pass 60
kill
today 12/03/2026
start again COUNTER
choose Archivi > Clienti e fornitori
keys Down
seconds pass 5
not see copia di sicurezza
