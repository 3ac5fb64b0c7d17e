# Who goes back to the card that he was typing in finds his other windows as they were.
begin in emilia
choose Archivi > Banche
choose Archivi > Clienti e fornitori
open C00001
press Modifica
fill Località: Lodi
keys Ctrl+Q
see modific
keys Escape
field Località: Lodi
keys Ctrl+S
see Salvato
close
see Ingrosso Padano
close
see Banche
