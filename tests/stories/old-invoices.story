# Unpaid invoices of the time before Norvo: some of their VAT goes straight to the state, some is due once they are paid.
today 31/01/2026
begin in emilia
make file p.csv: Cliente/fornitore,Causale,Documento n.,Data documento,Imponibile,IVA;C00003,FVSP,412,28/11/2025,3000,660;F00004,FARC,10,28/11/2025,1000,220;C00002,FVC,88,15/11/2025,1000,220
choose Manutenzione > Importa…
pick Archivio: Partite
file ~/p.csv
press Importa
press Avvia
see importate: 3, Errori: 0, Warning: 0
keys Return
close
choose Contabilità > Partite
row 1: 412 3.000,00
row 2: 10 1.000,00
row 3: 88 1.220,00
keys Ctrl+N
fill Cliente/fornitore: C00003
fill Causale: FVSP
fill Documento n.: 413
fill Data documento: 28/11/2025
fill Imponibile: 500
field Totale: 500,00
picture old-invoice
keys Ctrl+S
keys Escape
close

choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 20/01/2026
fill Causale: INCC
fill-cell 1 Conto avere: C00002
fill-cell 1 Partita: 2588
field IVA esigibile: 220,00
keys Ctrl+S
see Salvato
keys Escape
close
choose Contabilità > Liquidazione IVA periodica
fill Liquida fino al: 31/01/2026
press Stampa
press Avvia
printed 220,00
close
close

# Of another one the list doesn't tell the VAT: who collects it is asked, and types it first.
make file t.csv: Cliente/fornitore,Causale,Documento n.,Data documento,Totale;C00002,FVC,89,20/11/2025,610
choose Manutenzione > Importa…
pick Archivio: Partite
file ~/t.csv
press Importa
press Avvia
see importate: 1, Errori: 0, Warning: 1
keys Return
close
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 30/01/2026
fill Causale: INCC
fill-cell 1 Conto avere: C00002
fill-cell 1 Partita: 2589
keys Ctrl+S
see la sua partita non la dice
press Annulla
keys Escape
press Abbandona
close
choose Contabilità > Partite
open 89
press Modifica
fill Imponibile: 500
fill IVA: 110
keys Ctrl+S
see Salvato
keys Escape
close
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 30/01/2026
fill Causale: INCC
fill-cell 1 Conto avere: C00002
fill-cell 1 Partita: 2589
field IVA esigibile: 110,00
