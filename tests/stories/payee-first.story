# A consultant's card among the payees names him as a supplier, but not yet the reason of his fees.
today 10/02/2026
begin in emilia
choose Archivi > Percipienti
keys Ctrl+N
fill Codice: P1
fill Fornitore: F00004
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open F00004
press Contabilità
field Percipiente: Sì
field Codice percipiente: P1
choose Archivi > Chiudi tutte le finestre

# His invoice makes a fee. Without a reason nothing would be withheld.
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 09/02/2026
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 3
fill-cell 1 Conto: 31.03.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see riguarda un percipiente
keys Return
field Percipiente: P1
field Ritenuta:
keys Ctrl+S
see Senza causale
picture fee-without-reason
keys Return
focus Causale
fill Causale: PROF
field Ritenuta: 200,00
keys Ctrl+S
see Salvato: Registrazione

keys Ctrl+1
fill Data: 10/02/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00004
cell 1 Dare: 1.020,00
