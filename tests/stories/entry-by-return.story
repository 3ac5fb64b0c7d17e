# Return in the empty row ends an entry's rows: the next one saves it.
today 31/03/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FV
fill Cliente/fornitore: C00002
fill Documento n.: 1
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 700
fill-cell 1 Aliquota: 22
to-cell 2 Conto
keys Return Return
see Salvato: Registrazione 1

keys Ctrl+1
fill Causale: GIRO
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: 14.01.002
fill-cell 1 Dare: 100
to-cell 2 Conto dare
keys Return Return Return
see Salvato: Registrazione 2
keys Escape
choose Archivi > Chiudi tutte le finestre

# Whose name begins so is meant, and not the account that has it in the middle: Seconda banca.
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Condominio Le Torri
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Causale: INC
fill-cell 1 Conto avere: cond
cell 1 Nome in avere: Condominio Le Torri
