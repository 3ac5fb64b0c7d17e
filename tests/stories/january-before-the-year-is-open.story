# On 4 January nobody has opened the new year yet, and the work goes on. What is typed until then is January's all the same.
today 31/12/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Tipo: DT
fill Data: 20/12/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see DdT 1
quit

# An invoice, a delivery note that leaves with its number, a movement and a payment
today 04/01/2027
start again COUNTER
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: FT
fill Data: 04/01/2027
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see fuori dall'esercizio
see Quando apri il nuovo esercizio
press Salva così
see Salvato
keys Ctrl+N
fill Cliente: C00002
fill Tipo: DT
fill Data: 04/01/2027
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 3
keys F9
press Salva così
keys Return Return Escape
see DdT 2
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Conferma d'ordine 1
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
keys Tab
type GIRO
keys Return
type 31.02.003
keys Return
type 14.01.001
keys Return
type 100
keys Return Return
keys Ctrl+S
press Salva così
see Salvato
choose Archivi > Chiudi tutte le finestre

choose Manutenzione > Apri un nuovo esercizio…
see quelli con una data del nuovo contano nel nuovo
press Procedi
press Avvia
see ora contano in quello: 3
see tengono il loro numero
picture january-taken-along
keys Return

# All of it is of the new year, and there once
choose Magazzino > Articoli
row 2: MAC 4
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Bilancio di verifica
press Stampa
press Avvia
printed Banca | 100,00
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
row 1: DT 1 Altro esercizio
row 2: FT Da confermare
row 3: DT 2 Da fatturare

# December's last note still goes out, and both series go on
keys Ctrl+N
fill Cliente: C00001
fill Tipo: DT
field Data: 04/01/2027
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
keys F9
open Altra merce
keys Return Return Escape
see DdT 3
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Conferma d'ordine 2
choose Archivi > Chiudi tutte le finestre
choose Archivi > Cambia esercizio
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Tipo: DT
fill Data: 30/12/2026
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
keys F9
open Altra merce
keys Return Return Escape
see DdT 2
