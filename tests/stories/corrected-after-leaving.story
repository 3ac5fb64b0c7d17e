# What has left for the other branch stays there as it was: who corrects or deletes it reads so.
today 12/03/2026
begin in counter
choose Manutenzione > Impostazioni dell'azienda
press Archivio
pick Documenti di vendita: sì
pick Esporta le schede: Sì
press Salva
keys Escape
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Tipo: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
keys F9 Return Return Escape
see Da fatturare
# It leaves when the company is closed. Until then it has nothing to hear
press Modifica
fill-cell 1 Quantità: 3
keys Ctrl+S
see Salvato
not see altra sede
quit
written 300_docfiscali.txt: MAC
start again COUNTER
choose Vendite > Documenti di vendita
open Da fatturare
press Modifica
fill-cell 1 Quantità: 2
keys Ctrl+S
see Questa correzione resta qui: se nell'altra sede la scheda è com'era, correggila anche là.
close
press Elimina
see Se la scheda c'è ancora nell'altra sede, eliminala anche là.
