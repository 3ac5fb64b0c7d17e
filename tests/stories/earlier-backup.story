# The copy of an archive of an earlier installation opens like any other: work goes on in a new one, made of it.
today 31/03/2026
begin in counter
choose Manutenzione > Copia di sicurezza
press OK
file *-a-mano.sqzz | ~/.local/share/norvo/BackUp VECCHIA.SOLV
choose Manutenzione > Espandi una copia di sicurezza…
keys Escape
file ~/.local/share/norvo/BackUp VECCHIA.SOLV | ~/.local/share/norvo/BackUp VECCHIA_exp
choose Manutenzione > Esplodi e implodi un archivio…
see L'archivio imploso
keys Escape
file ~/.local/share/norvo/BackUp VECCHIA_exp/_Tam_.NORV
choose Archivi > Apri archivio…
see VECCHIA_exp-ripreso
press Crea e apri
press Lascia com'è
choose Archivi > Clienti e fornitori
see Hotel Gabbiano
close
# so does one that was compressed there, once it is unpacked
pack _Tam_.NORV: compressa.sqzz
file ~/compressa.sqzz | ~/Compressa.SOLV
choose Manutenzione > Espandi una copia di sicurezza…
see Compressa è di nuovo qui
press Apri
press Crea e apri
press Lascia com'è
choose Archivi > Clienti e fornitori
see Hotel Gabbiano
quit
