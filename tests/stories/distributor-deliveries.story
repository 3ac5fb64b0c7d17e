# The distributor has delivered a customer's order: his two files become the delivery note and its serial numbers.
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
fill Codice alternativo: T-ALT
press Salva
close
close
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 50
keys F9 Return Escape
see Confermato
keys Escape
close
make file BOL_1.txt: A|B|C|2|00005|20260330|500|SPED-9|T-ALT|50;A|B|C|2|00010|20260330|500|SPED-9|Z-ALT|30
file ~/BOL_1.txt
choose Vendite > Consegne di ordini clienti con tabulazioni…
see Serve anche il file delle matricole
picture deliveries-without-serials
keys Return
make file MATRICOLE_1.txt: A|B|C|2|00005|T-ALT|S1
file ~/BOL_1.txt
choose Vendite > Consegne di ordini clienti con tabulazioni…
press Avvia
printed Bolle registrate: 0. Già registrate: 0. Non registrate: 1.
picture of page deliveries-refused
close
make file BOL_1.txt: A|B|C|2|00005|20260330|500|SPED-9|T-ALT|50
file ~/BOL_1.txt
choose Vendite > Consegne di ordini clienti con tabulazioni…
press Avvia
printed Bolle registrate: 1. Già registrate: 0. Non registrate: 0.
picture of page deliveries-taken
close
choose Vendite > Documenti di vendita
open Gabbiano
field Numero: 500
close
close
make file one.txt: una riga
file ~/one.txt
choose Vendite > Metti le tabulazioni in un file di consegne…
see kolbrand_ddt_out.txt
keys Return
written kolbrand_ddt_out.txt: una ri
make records accents.txt: BOL 64 Caffè, 216 000321, 222 20260316, 675 .
file ~/accents.txt
choose Vendite > Metti le tabulazioni in un file di consegne…
keys Return
written kolbrand_ddt_out.txt: Caffè
written kolbrand_ddt_out.txt: 	000321	20260316	
file ~/one.txt
choose Vendite > Consegne di ordini clienti…
see Norvo trova il file delle matricole dal nome di questo
keys Return
quit
