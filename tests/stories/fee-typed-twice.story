# The journal has made a fee of a lawyer's invoice. Who types it again by hand is asked: its tax would be remitted twice.
today 16/05/2026
begin in professionals
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 10/03/2026
fill Causale: FA
fill Cliente/fornitore: F00010
fill Documento n.: 12
fill-cell 1 Conto: 31.03.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S Return Ctrl+S
see Salvato: Registrazione 1
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Compensi a terzi
keys Ctrl+N
fill Percipiente: P00010
fill Documento n.: 12
fill Data documento: 10/03/2026
fill Compenso: 1000
keys Ctrl+S
see c'è già il compenso 1
keys Escape
fill Documento n.: 13
keys Ctrl+S
see Salvato: Compenso 2
