# An invoice that names what was deleted while it was typed isn't saved until each code is put right: its goods
# would stay in stock, its receipts go to no bank.
today 31/03/2026
begin in counter
choose Magazzino > Causali di magazzino
open VEN
keys Ctrl+D
fill Codice: VE2
keys Ctrl+S
see Salvato
keys Escape
close
choose Vendite > Agenti
keys Ctrl+N
fill Codice: B2
fill Ragione sociale: Luca
keys Ctrl+S
see Salvato
keys Escape
close
choose Vendite > Listini
keys Ctrl+N
fill Numero: 5
fill Descrizione: Fiera
keys Ctrl+S Escape
close
choose Archivi > Banche dell'azienda
open BANCA
keys Ctrl+D
fill Codice: BAN2
keys Ctrl+S
see Salvato
keys Escape
close

choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Causale: VE2
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
press Dettagli…
fill Agente: B2
press OK
press Cliente
fill Listino: 5
press Scadenze
fill Nostra banca: BAN2
press Righe
choose Magazzino > Causali di magazzino
type VE2
press Elimina
press Elimina
close
choose Vendite > Agenti
open Luca
keys Escape
press Elimina
press Elimina
close
choose Vendite > Listini
press Elimina
press Elimina
rows 0
close
choose Archivi > Banche dell'azienda
type BAN2
press Elimina
press Elimina
close
keys F9
see Nostra banca: Questo codice non è in archivio
fill Nostra banca: BANCA
keys F9
see Causale: Questo codice non è in tabella
fill Causale: VEN
keys F9
see Listino: Questo codice non è in archivio
fill Listino:
press Righe
keys F9
see nella riga 1 c'è il codice B2 (Agenti)
press OK
press Dettagli…
fill Agente:
press OK
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
field Giacenza: 4
