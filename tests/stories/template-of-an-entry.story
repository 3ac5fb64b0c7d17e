# A template brings what is the same each time; the protocol is the next one, the month and the year are today's.
today 16/05/2026
begin in professionals
choose Contabilità > Prima nota
choose Modifica > Scheda modello…
keys Ctrl+2
fill Causale: FA
fill Cliente/fornitore: F00004
field Protocollo: 1
keys Ctrl+S
keys Ctrl+N Ctrl+2
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 12
to-cell 1 Conto
type-rows 1: 31.03.001 | 600 | 22
keys Ctrl+S
see Salvato: Registrazione 1
choose Modifica > Riempi dal modello
field Cliente/fornitore: F00004
field Registro: A1
field Protocollo: 2
choose Archivi > Chiudi tutte le finestre

# Wages are the same each month: they are saved as they come, and not left without a word.
choose Contabilità > Prima nota
choose Modifica > Scheda modello…
keys Ctrl+1
fill Causale: STIP
fill-cell 1 Conto dare: 33.01.001
fill-cell 1 Conto avere: 25.02.001
fill-cell 1 Dare: 2600
keys Ctrl+S
keys Ctrl+N Ctrl+1
choose Modifica > Riempi dal modello
keys Ctrl+S
see Salvato: Registrazione 2
choose Modifica > Riempi dal modello
close
press Abbandona
choose Archivi > Chiudi tutte le finestre

choose Contabilità > Compensi a terzi
choose Modifica > Scheda modello…
keys Ctrl+2
field Mese dei compensi: Aprile
pick Versato presso: Concessionario
keys Ctrl+S
choose Contabilità > Operazioni rilevanti IVA
choose Modifica > Scheda modello…
fill Imponibile: 3600
field Anno: 2026
keys Ctrl+S
kill
today 20/01/2027
start again PROFESSIONALS
choose Contabilità > Compensi a terzi
keys Ctrl+N Ctrl+2
choose Modifica > Riempi dal modello
field Versato presso: Concessionario
field Mese dei compensi: Dicembre
field Anno: 2026
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Operazioni rilevanti IVA
keys Ctrl+N
choose Modifica > Riempi dal modello
field Imponibile: 3.600,00
field Anno: 2027
