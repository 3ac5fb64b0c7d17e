# A customer's money was saved as a plain transfer. It can't become a payment, and the person reads what to do.
today 31/03/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 20/03/2026
fill Causale: GIRO
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00002
fill-cell 1 Dare: 100
keys Ctrl+S
see Salvato
keys Escape
open GIRO
press Modifica
fill Causale: INC
see elimina la registrazione, e riscrivila
