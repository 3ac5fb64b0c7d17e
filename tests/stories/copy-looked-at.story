# Somebody looks something up in yesterday's copy. The next morning the firm works in its own archive again, unless he has said
# that work goes on in the copy.
today 11/03/2026
begin in counter
choose Manutenzione > Copia di sicurezza
press OK
quit
today 12/03/2026
start again
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Fattura 1
choose Archivi > Chiudi tutte le finestre
file *-a-mano.sqzz
choose Archivi > Apri archivio…
press Crea e apri
see COUNTER/COUNTER.SOLV
picture copy-opened
keys Return
choose Magazzino > Articoli
see Macinacaffè
quit
start again
choose Vendite > Documenti di vendita
rows 1
choose Archivi > Chiudi tutte le finestre
file ~/.local/share/norvo/COUNTER-ripreso/COUNTER-ripreso.SOLV
choose Archivi > Apri archivio…
press Apri sempre questa
quit
start again
choose Vendite > Documenti di vendita
rows 0
close
# whoever looks something up in the former one stays in this
file ~/.local/share/norvo/COUNTER/COUNTER.SOLV
choose Archivi > Apri archivio…
see COUNTER-ripreso/COUNTER-ripreso.SOLV
keys Escape
quit
start again
choose Vendite > Documenti di vendita
rows 0
quit
# one that is lost isn't asked about
damage COUNTER-ripreso
start again
press OK
file ~/.local/share/norvo/COUNTER/COUNTER.SOLV
choose Archivi > Apri archivio…
choose Vendite > Documenti di vendita
rows 1
quit
start again
choose Vendite > Documenti di vendita
rows 1
quit
