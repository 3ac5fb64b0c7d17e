# A web shop's list of invoices says what was paid. What the customer usually gets taken off it isn't taken off again.
today 31/03/2026
begin in counter
choose Vendite > Classi di sconto
keys Ctrl+N
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Sconto: 10+5
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
make file f.txt: TYPE|DFTX \ Tipo|DFNR \ Numero|DFDT \ Data|DFCC \ Cliente;TYPE|RICA \ Articolo|RIQT \ Quantità|RIPU \ Prezzo|RISC \ Sconto;1|FT|1|310326|C00002;2|TAZ|10|20,00|;2|TAZ|1||
choose Manutenzione > Importa…
pick Archivio: Documenti di vendita
file ~/f.txt
press Importa
press Avvia
keys Return
close
choose Vendite > Documenti di vendita
open Hotel Gabbiano
cell 1 Prezzo: 20,00
cell 1 Sconto:
cell 2 Sconto: 10+5
