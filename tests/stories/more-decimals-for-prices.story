# Who chooses more decimals, for his screws, has mark-ups that go on to make his sale prices: 13,77 isn't one that he has typed.
today 20/02/2026
begin in stockroom
steps change
    choose Magazzino > Articoli
    open #
    press Modifica
    press Acquisto
do change: TAZ
fill Prezzo di acquisto: 10,35
fill Ricarico: 33
press Articolo
field Prezzo: 13,77
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Impostazioni dell'azienda
press Archivio
fill Dei prezzi in euro: 4
press Salva
choose Archivi > Chiudi tutte le finestre
do change: TAZ
fill Prezzo di acquisto: 11
press Articolo
field Prezzo: 14,6300
keys Ctrl+S
not see restano
