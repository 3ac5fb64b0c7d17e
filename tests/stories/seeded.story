# A story can begin in a company that a seed has filled.
today 31/03/2026
begin in emilia
choose Archivi > Clienti e fornitori
# five are those of the fixed codes
rows 10
open Bar Aurora
field Partita IVA: 09235810349
close
press Nuovo
field Codice: C00006
fill Ragione sociale: Forno Neri
press Salva
kill
written EMILIA.SOLV: Bar Aurora
not written EMILIA.SOLV: Forno Bianchi
start again EMILIA
choose Archivi > Clienti e fornitori
rows 11
