# What somebody deletes under an open invoice or entry is refused at its save, or at the confirmation.
today 31/03/2026
begin in counter
choose Contabilità > Aliquote IVA
keys Ctrl+N
fill Codice: 5X
fill Descrizione: IVA 5%
fill Aliquota %: 5
keys Ctrl+S
see Salvato
keys Escape
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 1 IVA: 5X
field Totale: 399,00
choose Contabilità > Aliquote IVA
type 5X
press Elimina
press Elimina
close
keys F9
see Questo codice non è in tabella
fill-cell 1 IVA: 22
field Totale: 463,60
keys Ctrl+S
see Salvato
close

choose Contabilità > Condizioni di pagamento
keys Ctrl+N
fill Codice: P77
fill Descrizione: Due rate
fill Numero di rate: 2
keys Ctrl+S
see Salvato
keys Escape
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill Pagamento: P77
choose Contabilità > Condizioni di pagamento
type P77
press Elimina
press Elimina
close
keys F9
see Questo codice non è in tabella
fill Pagamento: BB
keys Ctrl+S
see Salvato
close

# Goods would be sold and stay in the stock.
choose Magazzino > Causali di magazzino
open VEN
keys Ctrl+D
fill Codice: VE2
keys Ctrl+S
see Salvato
keys Escape
close
choose Vendite > Tipi di documento
open FT
press Modifica
fill Causale magazzino: VE2
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Causale: VE2
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
choose Magazzino > Causali di magazzino
type VE2
press Elimina
press Elimina
close
keys F9
see Questo codice non è in tabella
focus Causale
fill Causale: VEN
keys Ctrl+S
see Salvato
close
close
keys Ctrl+S
see Questo codice non è in tabella
focus Causale magazzino
fill Causale magazzino: VEN
keys Ctrl+S
see Salvato
close

# A commission would be nobody's.
choose Vendite > Agenti
keys Ctrl+N
fill Codice: B2
fill Ragione sociale: Luca
fill Provvigione %: 9
keys Ctrl+S
see Salvato
keys Escape
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
press Cliente
fill Agente: B2
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
choose Vendite > Agenti
type B2
press Elimina
press Elimina
close
keys F9
see Questo codice non è in archivio
focus Agente
fill Agente:
keys Ctrl+S
see Salvato
close
choose Vendite > Agenti
keys Ctrl+N
fill Codice: B2
fill Ragione sociale: Luca
keys Ctrl+S
see Salvato
keys Escape
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Dettagli…
fill Agente: B2
press OK
choose Vendite > Agenti
type B2
press Elimina
press Elimina
close
keys F9
see nella riga 1 c'è il codice B2 (Agenti)
press OK
caret 1 Articolo
press Dettagli…
fill Agente:
press OK
keys Ctrl+S
see Salvato
close

choose Contabilità > Piano dei conti
keys Ctrl+N Ctrl+3
fill Codice: 40.01.077
fill Descrizione: Vendite prova
keys Ctrl+S
see Salvato
keys Escape
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
press Dettagli…
fill Conto: 40.01.077
press OK
choose Contabilità > Piano dei conti
type 40.01.077
press Elimina
press Elimina
close
keys F9
see nella riga 1 c'è il codice 40.01.077 (Piano dei conti)
see Questo codice non è in archivio
press OK
press Dettagli…
fill Conto: 40.01.001
press OK
keys Ctrl+S
see Salvato
close

choose Contabilità > Aliquote IVA
keys Ctrl+N
fill Codice: 5X
fill Descrizione: IVA 5%
fill Aliquota %: 5
keys Ctrl+S
see Salvato
keys Escape
close
choose Contabilità > Piano dei conti
keys Ctrl+N Ctrl+3
fill Codice: 30.01.077
fill Descrizione: Acquisti prova
keys Ctrl+S
see Salvato
keys Escape
close
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
type 31/03/2026
keys Return
type FA
keys Return
type F00005
keys Return
type 77
keys Return Return
type-rows 1: 30.01.001 | 200 | 5X
type-rows 1: 30.01.077 | 100 | 22
choose Contabilità > Aliquote IVA
type 5X
press Elimina
press Elimina
close
choose Contabilità > Piano dei conti
type 30.01.077
press Elimina
press Elimina
close
keys Ctrl+S
see Questo codice non è in tabella
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Questo codice non è in archivio
caret 2 Conto
fill-cell 2 Conto: 30.01.001
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

# A colleague's deletion counts in the same moment.
choose Magazzino > Causali di magazzino
open VEN
keys Ctrl+D
fill Codice: VE2
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
open the network
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Causale: VE2
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
at server
choose Magazzino > Causali di magazzino
type VE2
press Elimina
press Elimina
at anna
keys F9
see Questo codice non è in tabella
