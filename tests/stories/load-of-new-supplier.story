# Whoever brings goods for the first time gets a supplier's code, whoever sends his own back a customer's.
today 31/03/2026
begin in counter
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore:
keys Shift+Tab F4
press Nuovo
field Codice: F00006
fill Ragione sociale: Tostatura Lodi
press Salva
field Cliente/fornitore: F00006
fill Causale: RESC
fill Cliente/fornitore:
keys Shift+Tab F4
press Nuovo
field Codice: C00007
keys Escape Escape
press Abbandona

# So does whose invoice is registered.
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FA
fill Cliente/fornitore:
keys Shift+Tab F4
press Nuovo
field Codice: F00007
kill
