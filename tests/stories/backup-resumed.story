# Whoever has made a mess goes back to the copy of this morning, though closing writes today's copy anew.
today 12/03/2026
begin in emilia
choose Manutenzione > Copia di sicurezza
press OK
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Cliente sbagliato
press Salva
press Annulla
see Cliente sbagliato
quit
start again EMILIA
choose Archivi > Clienti e fornitori
see Cliente sbagliato
file BackUp EMILIA/EMILIA_4-a-mano.sqzz
choose Archivi > Apri archivio…
press Crea e apri
press Apri sempre questa
choose Archivi > Clienti e fornitori
see Hotel Gabbiano
not see Cliente sbagliato
quit
start again
choose Archivi > Clienti e fornitori
not see Cliente sbagliato
quit
start again EMILIA
press Lascia com'è
choose Archivi > Clienti e fornitori
see Cliente sbagliato
