# Of exported orders and invoices only the main columns were kept: they are still the same ones, also an order
# that has no number yet. Who has changed one there hears that it is here.
today 31/03/2026
begin in counter
make file o.txt: TYPE|ORTX \ Tipo|ORNP \ Numero|ORDT \ Data|ORCF \ Cliente;TYPE|ROCA \ Articolo|ROQT \ Quantità|ROPU \ Prezzo;1|OC|1|090326|C00001;2|TAZ|50|22,50;2|ZUC|30|26
choose Manutenzione > Importa…
pick Archivio: Ordini clienti
file ~/o.txt
press Importa
press Avvia
see Schede importate: 0, Errori: 0, Warning: 0
keys Return
close
change file o.txt: 22,50 => 23
choose Manutenzione > Importa…
pick Archivio: Ordini clienti
file ~/o.txt
press Importa
press Avvia
see Schede importate: 0, Errori: 1
keys Return
close
choose Ordini > Ordini clienti
rows 1
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 4
keys Ctrl+S
keys Escape
rows 2
close
make file n.txt: TYPE|ORTX \ Tipo|ORNP \ Numero|ORDT \ Data|ORCF \ Cliente;TYPE|ROCA \ Articolo|ROQT \ Quantità|ROPU \ Prezzo;1|OC||310326|C00002;2|TAZ|4|22,50
choose Manutenzione > Importa…
pick Archivio: Ordini clienti
file ~/n.txt
press Importa
press Avvia
see Schede importate: 0, Errori: 0, Warning: 0
keys Return
close

change file n.txt: 22,50 => 23
choose Manutenzione > Importa…
pick Archivio: Ordini clienti
file ~/n.txt
press Importa
press Avvia
see Schede importate: 1, Errori: 0, Warning: 1
keys Return
close

choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
keys Ctrl+S
keys Escape
rows 1
close
make file f.txt: TYPE|DFTX \ Tipo|DFNR \ Numero|DFDT \ Data|DFCC \ Cliente;TYPE|RICA \ Articolo|RIQT \ Quantità|RIPU \ Prezzo;1|FT|1|310326|C00002;2|TAZ|10|22,50
choose Manutenzione > Importa…
pick Archivio: Documenti di vendita
file ~/f.txt
press Importa
press Avvia
see Schede importate: 0, Errori: 0, Warning: 0
keys Return
close
quit
