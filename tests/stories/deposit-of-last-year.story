# A deposit of last year comes off an invoice of this one. Who takes it off again, or deletes it, is asked.
today 31/12/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 20/12/2026
fill Causale: INC
fill-cell 1 Conto avere: C00001
fill-cell 1 Dare: 300
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
quit

today 20/03/2027
start again EMILIA
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
see Il nuovo esercizio è aperto
keys Return
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 12/01/2027
fill Causale: FV
fill Cliente/fornitore: C00001
fill Documento n.: 4
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato
keys Ctrl+1
fill Data: 20/01/2027
fill Causale: COMP
fill-cell 1 Conto dare: #
fill-cell 1 Conto avere: C00001
fill-cell 1 Partita: 274
fill-cell 1 Avere: 300
fill-cell 2 Conto dare: C00001
fill-cell 2 Conto avere: #
keys Ctrl+S
see Salvato

keys Escape
open COMP
keys Ctrl+D Ctrl+S
see scalato più denaro
press Annulla
close
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Archivi > Cambia esercizio
choose Contabilità > Prima nota
open INC
keys Escape
press Elimina
see scalato più denaro
press Annulla
