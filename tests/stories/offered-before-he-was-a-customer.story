# Osteria del Ponte was no customer yet when it got its quote, and accepted it in time: its order shows what was offered, also after the quote's last day.
today 31/03/2026
begin in counter
choose Vendite > Preventivi
keys Ctrl+N
fill Data: 02/03/2026
fill Valido fino al: 20/03/2026
pick Stato: Accettato
press Cliente
fill Ragione sociale: Osteria del Ponte
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 1 Prezzo: 180
keys Ctrl+S
see Salvato: Preventivo 1
choose Archivi > Chiudi tutte le finestre

# Another firm of that name was offered another price since.
choose Vendite > Preventivi
keys Ctrl+N
press Cliente
fill Ragione sociale: Osteria del Ponte
fill Partita IVA: 00743110157
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 1 Prezzo: 170
keys Ctrl+S
see Salvato: Preventivo 2
choose Archivi > Chiudi tutte le finestre

choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Ragione sociale: Osteria del Ponte
fill Partita IVA: 01462790351
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00006
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
see offerto a 180,00, preventivo 1 del 02/03/2026
kill
