# An archive that went wrong is made anew from last Tuesday's copy, without opening anything first.
today 10/03/2026
begin in emilia
choose Manutenzione > Copia di sicurezza
see EMILIA_2-a-mano.sqzz
picture by-hand
press OK
quit
today 12/03/2026
start again EMILIA
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Cliente sbagliato
press Salva
press Annulla
see Cliente sbagliato
# over the open archive it can't go
file ~/.local/share/norvo/BackUp EMILIA/EMILIA_2.sqzz | ~/.local/share/norvo/EMILIA/EMILIA.SOLV
choose Manutenzione > Espandi una copia di sicurezza…
see forse è un archivio aperto
press OK
choose Archivi > Chiudi archivio
file ~/.local/share/norvo/BackUp EMILIA/EMILIA_2.sqzz | ~/.local/share/norvo/EMILIA/EMILIA.SOLV
choose Manutenzione > Espandi una copia di sicurezza…
see EMILIA è di nuovo qui
see EMILIA/EMILIA-sostituito.SOLV
picture expanded
keys Return
choose Archivi > Clienti e fornitori
see Hotel Gabbiano
not see Cliente sbagliato
close
# what closing had copied on Thursday is still there, until this archive is closed with changes of its own
written EMILIA_4.sqzz: Cliente sbagliato
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Dopo la ripresa
press Salva
press Annulla
quit
written EMILIA_4.sqzz: Dopo la ripresa
start again EMILIA
# it was the wrong day: the archive whose place the copy took is beside it
file ~/.local/share/norvo/EMILIA/EMILIA-sostituito.SOLV
choose Archivi > Apri archivio…
press Lascia com'è
choose Archivi > Clienti e fornitori
see Cliente sbagliato
# another day's copy takes its place: that is the firm's archive still, whose copies lie where they did
choose Archivi > Chiudi archivio
file ~/.local/share/norvo/BackUp EMILIA/EMILIA_2.sqzz | ~/.local/share/norvo/EMILIA/EMILIA.SOLV
choose Manutenzione > Espandi una copia di sicurezza…
press Apri
choose Manutenzione > Copia di sicurezza
see BackUp EMILIA/EMILIA_4-a-mano.sqzz
press OK
quit
start again EMILIA
# into another folder, to look something up: its own copies lie apart
choose Archivi > Chiudi archivio
file ~/.local/share/norvo/BackUp EMILIA/EMILIA_2.sqzz | ~/EMILIA.SOLV
choose Manutenzione > Espandi una copia di sicurezza…
press Apri
press Lascia com'è
choose Manutenzione > Copia di sicurezza
see BackUp EMILIA (2)/EMILIA_4-a-mano.sqzz
press OK
quit
