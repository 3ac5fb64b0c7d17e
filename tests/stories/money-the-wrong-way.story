# INC typed in place of PAG, with a supplier's name: the bank would get what it has paid. Norvo asks.
today 29/05/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 20/04/2026
fill Causale: INC
fill-cell 1 Conto avere: F00004
fill-cell 1 Dare: 1220
fill-cell 1 Avere: 1220
keys Ctrl+S
see Chi paghi va in dare
picture money-the-wrong-way
keys Escape
fill Causale: RIMF
keys Ctrl+S
see Salvato: Registrazione 1
