# An invoice loses the row of an asset that was depreciated: the register keeps it, and its row comes back.
today 31/12/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 17/04/2026
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 612
fill-cell 1 Conto: 02.01.006
fill-cell 1 Imponibile: 8350
fill-cell 1 Aliquota: 22
fill-cell 2 Conto: 02.01.006
fill-cell 2 Imponibile: 1725,40
fill-cell 2 Aliquota: 22
keys Ctrl+S
keys Return
fill-cell 1 Descrizione: Muletto
fill-cell 1 Categoria: AM
fill-cell 2 Descrizione: Rimorchio
fill-cell 2 Categoria: AM
keys Ctrl+S
see Salvato: Registrazione 1
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Cespiti
open Rimorchio
press Modifica
fill-cell 1 Data: 31/12/2026
fill-cell 1 Movimento: Ammortamento
fill-cell 1 Ordinario %: 20
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre

choose Contabilità > Prima nota
open 612
press Modifica
to-cell 2 Conto
keys Ctrl+E
keys Ctrl+S
to-cell 2 Azione
keys Ctrl+E
keys Ctrl+S
see Il cespite nato dalla registrazione ha già ammortamenti o movimenti: elimina prima quelli.
see Nelle righe: 10.075,40
see Descrizione: Rimorchio
fill-cell 2 Azione: Elimina
keys Ctrl+S
see Il cespite nato dalla registrazione ha già ammortamenti o movimenti: elimina prima quelli.
press Annulla
press Abbandona
keys Return
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Cespiti
rows 2
