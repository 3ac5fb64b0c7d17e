# The deliveries of a distributor come in with the order's own document type where the firm has none for them. An accent in a column shifts none behind it. Both files are put away, also with an ending in capitals.
today 31/03/2026
begin in counter
choose Manutenzione > Impostazioni del programma
keys Ctrl+Up
press Assistenza
fill FLGS: 256
press Salva
choose Magazzino > Articoli
open Tazzine
press Modifica
press Altri dati
fill Codice del servizio: HIS-CODE
press Salva
close
close
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 12
keys F9 Return Escape
see Confermato
close
close
make records XBOLCTOTLV.20260330.1200.txt: ZZZ 15 2, 55 SPED-10, 65 20260330, 76 501, 90 Caffe, 122 0005, 135 HIS-CODE, 170 00000012, 195 x
change file XBOLCTOTLV.20260330*: Caffe => Caffè
make file XBOLCTOTLV.MATCTOTLV.TLV.TXT: niente
file ~/XBOLCTOTLV.20260330.1200.txt
choose Vendite > Consegne di ordini clienti…
press Avvia
printed Bolle registrate: 1. Già registrate: 0. Non registrate: 0.
written ?*XBOLCTOTLV.MATCTOTLV.TLV.TXT: niente
close
choose Vendite > Documenti di vendita
open 501
cell 1 Quantità: 12
quit
