# A customer's file has two orders; the second is for a shop that nobody knows. The first becomes a card, and an invoice.
today 31/03/2026
begin in counter
make file .local/share/norvo/EXCHANGE.CNF: edi.mittente = 8012345000017
choose Archivi > Clienti e fornitori
open Bar Aurora
press Modifica
press Riferimenti e sedi
fill Riferimento interno: 8098765000013
fill Codice alternativo: NAI
fill Riferimento 3: 8098765000020
keys Ctrl+S
close
close

make file empty.txt: niente
file ~/empty.txt
choose Ordini > Ordini EDI da un file…
see Il file non contiene ordini EDI.
keys Return

make records orders.txt: BGM 56 8012345000017, 115 A-4711, 150 20260330;NAI 3 8098765000013, 20 14;NAB 3 8098765000013, 20 14;NAD 3 8098765000020, 20 14;DTM 3 20260410;LIN 82 TAZ, 190 000000000012000, 208 000000000021000;LIN 82 XYZ, 190 000000000001000, 208 000000000001000;CNT 3 000000000013000, 21 000000000002000;BGM 56 8012345000017, 115 A-4712, 150 20260330;NAI 3 8098765000013, 20 14;NAB 3 8098765000013, 20 14;NAD 3 8098765000999, 20 14;LIN 82 MAC, 190 000000000001000, 208 000000000190000
file ~/orders.txt
choose Ordini > Ordini EDI da un file…
press Avvia
printed Ordini acquisiti: 1, di cui 1 da controllare. Non acquisiti: 1.
printed Controlla l'ordine A-4711. Righe del file non entrate, perché il loro articolo non è in archivio o la quantità è zero: 1.
printed L'ordine A-4712 non è stato acquisito. Il suo punto di consegna non è in archivio.
picture edi-orders
picture of page edi-orders-journal
close

choose Ordini > Ordini clienti
rows 2
open 307,44
field Vostro ordine: A-4711
cell 1 Prezzo: 21,00
cell 1 Consegna: 10/04/2026
keys F9 Return Escape
see Confermato
keys F6
press Evadi
fill Tipo: FT
keys F9 Return Return Escape
see Fattura 1 · Bar Aurora
see Confermato
quit
