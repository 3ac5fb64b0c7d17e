# Who takes an order by phone types a customer by his name alone, and reads that he is there already.
today 31/03/2026
begin in emilia
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Ragione sociale: bar aurora
keys Ctrl+S
see C'è già Bar Aurora, C00001. Vuoi salvare anche questa scheda?
keys Escape
fill Ragione sociale: Bar Aurora Nord
keys Ctrl+S
see Salvato
quit
