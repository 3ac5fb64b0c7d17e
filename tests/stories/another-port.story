# Where another program has the usual port, a new one and the open network are set in one go.
at anna
begin in emilia

at server
begin in preset
choose Manutenzione > Impostazioni del programma
press Rete
fill a free port Porta del server
pick Gli altri computer possono collegarsi: Sì
press Salva
press Continua
see Le impostazioni sono state salvate
close
choose Manutenzione > Utenti collegati
see La rete è aperta

at marco
start
press Annulla
choose Manutenzione > Impostazioni del programma
press Rete
fill a free port Porta del server
press Salva
quit
start again --client
press È la stessa
at server
press Aggiorna
row 2: 127.0.0.1
