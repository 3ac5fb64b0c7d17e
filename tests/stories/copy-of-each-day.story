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
