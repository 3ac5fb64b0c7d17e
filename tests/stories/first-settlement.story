# The first VAT settlement is of the month, or quarter, of the firm's oldest VAT entry; several as one are taken knowingly.
today 16/03/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 20/01/2026
fill Causale: FV
fill Cliente/fornitore: C00001
fill Documento n.: 1
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato
fill Data: 10/02/2026
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 3
fill-cell 1 Conto: 30.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA periodica
field Liquida fino al: 31/01/2026
fill Liquida fino al: 28/02/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
see comprende più periodi
see Il primo finisce il 31/01/2026
press Annulla
press Chiudi
fill Liquida fino al: 31/01/2026
press Stampa
keys Shift+Ctrl+Return
press OK
not see comprende più periodi
press Registra
printed IVA da versare | 220,00
press Chiudi
field Liquida fino al: 28/02/2026
quit

# It began in August; somebody looks in September, and somebody in the year after.
today 10/09/2026
begin in billed
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 20/08/2026
fill Causale: FV
fill Cliente/fornitore: C00001
fill Documento n.: 1
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Calcolo della liquidazione IVA
field Liquida fino al: 31/08/2026
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Aziende
keys Return
press Modifica
pick Liquidazione IVA: Trimestrale
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
today 10/03/2027
choose Contabilità > Liquidazione IVA periodica
field Liquida fino al: 30/09/2026
quit

# A customer of the old year pays in January, and his VAT falls due; the first invoice is February's.
today 16/03/2026
begin in shelves
make file p.csv: Cliente/fornitore,Causale,Documento n.,Data documento,Imponibile,IVA;C00002,FVC,88,15/11/2025,1000,220
choose Manutenzione > Importa…
pick Archivio: Partite
file ~/p.csv
press Importa
press Avvia
keys Return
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
keys Ctrl+2
fill Data: 10/02/2026
fill Causale: FV
fill Cliente/fornitore: C00001
fill Documento n.: 1
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA periodica
field Liquida fino al: 31/01/2026
