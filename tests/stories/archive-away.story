# The archive lies on a disk that isn't connected yet this morning: whoever starts Norvo is told where it was, and goes on once
# it is there.
today 12/03/2026
begin in emilia
quit
change file Norvo_Sa.vprf: EMILIA/EMILIA.SOLV => PRESET/PRESET.SOLV
start again
see L'archivio non c'è più
see PRESET/PRESET.SOLV
picture archive-away
keys Return
see non c'è più
seed preset
press Riprova
choose Archivi > Clienti e fornitori
quit
