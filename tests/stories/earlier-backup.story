# The copy of an archive of an earlier installation opens like any other: work goes on in a new one, made of it.
today 31/03/2026
begin in counter
file ~/.local/share/norvo/COUNTER/COUNTER.SOLV | ~/.local/share/norvo/BackUp VECCHIA
choose Manutenzione > Esplodi e implodi un archivio…
see L'archivio imploso
keys Escape
file ~/.local/share/norvo/BackUp VECCHIA/_Tam_.NORV
choose Archivi > Apri archivio…
see VECCHIA-ripreso
keys Return
choose Archivi > Clienti e fornitori
see Hotel Gabbiano
quit
