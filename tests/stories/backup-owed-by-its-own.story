# What a session couldn't copy is owed by its own archive, not by another one of that name.
today 12/03/2026
begin in emilia
choose Manutenzione > Copia di sicurezza
press OK
choose Archivi > Chiudi archivio
file ~/.local/share/norvo/BackUp EMILIA/EMILIA_4.sqzz | ~/EMILIA.SOLV
choose Manutenzione > Espandi una copia di sicurezza…
press Apri
press Lascia com'è
quit
start again EMILIA
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Forno Neri
press Salva
kill
start again ../../../EMILIA.SOLV
press Lascia com'è
quit
today 13/03/2026
start again EMILIA
quit
written EMILIA_5.sqzz: Forno Neri
