# Where copies fail, who works at another desk hears it too, in one line and once a day.
today 12/03/2026
begin in emilia
open the network
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Forno Neri
press Salva
make file .local/share/norvo/BackUp EMILIA: x
at anna
start --client
press È la stessa
choose Archivi > Clienti e fornitori
keys Down
seconds pass 5
not see copia di sicurezza

at server
seconds pass 86400
seconds pass 60

at anna
seconds pass 86400
keys Down
seconds pass 5
see Il lavoro dal 12/03/2026 in poi non è in nessuna copia di sicurezza
press OK
keys Down
seconds pass 5
not see copia di sicurezza

# So does whoever opens the archive on the next day, and he can make it at once.
at server
kill
today 14/03/2026
start again EMILIA
choose Archivi > Clienti e fornitori
keys Down
seconds pass 5
see Il lavoro dal 12/03/2026 in poi non è in nessuna copia di sicurezza
picture backup-late
press Fai la copia
see La copia di sicurezza non è riuscita
