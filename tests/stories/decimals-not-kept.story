# Who types more decimals than the firm keeps reads so at once, and where more are chosen.
today 12/03/2026
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: VITE
fill Descrizione: Vite 3x20
fill Prezzo: 1,2345*
field Prezzo: 1.234,50
fill Seconda unità: CF
fill Che contiene: 12,5
not see diventa
fill Prezzo: 0,0245
see Con 2 decimali 0,0245 diventa 0,02. Quanti sono si sceglie in Manutenzione > Impostazioni dell'azienda, Archivio
# what a packet holds is kept, and yet rounded in each row
fill Che contiene: 0,375
see Con 2 decimali 0,375 diventa 0,38. Quanti sono si sceglie in
field Che contiene: 0,375
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre

choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 0,125
see Con 2 decimali 0,125 diventa 0,13
keys Return
type MAC
keys Return
type 3
see Con 2 decimali 0,125 diventa 0,13
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre

choose Manutenzione > Impostazioni dell'azienda
press Archivio
fill Dei prezzi in euro: 4
press Salva
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: VITE
fill Descrizione: Vite 3x20
fill Prezzo: 0,0245
field Prezzo: 0,0245
not see diventa

# Who chooses fewer than his quantities have reads so before he does.
choose Archivi > Chiudi tutte le finestre
press Abbandona
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1,5
keys Ctrl+S
see Salvato
choose Vendite > Preventivi
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1,25
keys Ctrl+S
see Salvato
choose Manutenzione > Impostazioni dell'azienda
press Archivio
fill Delle quantità: 1
press Salva
see come 1,25 di TAZ
press Continua
see Le impostazioni sono state salvate
fill Delle quantità: 0
press Salva
see Con meno decimali si leggono arrotondate anche le quantità già scritte, come 1,5 di MAC
keys Return
press Salva
press Continua
see Le impostazioni sono state salvate
