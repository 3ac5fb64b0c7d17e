# More comes of a lot whose card has no expiry, where the company asks for one: the window says where to write it.
today 31/03/2026
begin in stockroom
choose Magazzino > Lotti
keys Ctrl+N
fill Articolo: CAF
fill Lotto o matricola: A1
keys Ctrl+S
see Salvato: A1
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick La data di scadenza è necessaria: Sì
press Salva
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 12
press Lotti…
type a1
keys Return Ctrl+S
see scrivila nella sua scheda, in Magazzino > Lotti

# A new one is refused without being asked about first
fill-cell 1 Lotto o matricola: B1
keys Ctrl+S
see Indica la scadenza
kill
