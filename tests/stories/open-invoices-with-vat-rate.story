# The list of unpaid invoices tells the VAT's rate, where the card has its amount: 22 % of 1.000,00 isn't 22,00.
today 31/03/2026
begin in emilia
make file fatture.csv: Cliente,N. fattura,Data fattura,Imponibile,IVA %;C00001,12,12/01/2026,1000,22
choose Manutenzione > Importa…
pick Archivio: Partite
file ~/fatture.csv
press Importa
see IVA % (serve l'importo, nella colonna IVA)
press Annulla
change file fatture.csv: IVA % => IVA
change file fatture.csv: 1000,22 => 1000,220
file ~/fatture.csv
press Importa
press Avvia
see importate: 1, Errori: 0, Warning: 0
keys Return
close
choose Contabilità > Partite
open C00001
field Totale: 1.220,00
