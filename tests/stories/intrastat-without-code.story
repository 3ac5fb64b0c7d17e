# The grinders have no customs code yet: who makes the Intrastat cards hears it, before the declaration is refused.
today 31/03/2026
begin in european
choose Contabilità > Genera Intrastat
pick Crea le schede: Sì
press Genera
press Avvia
see A questa merce manca la nomenclatura
see MAC
keys Return
choose Archivi > Chiudi tutte le finestre

# Tables that are made to order never come into stock.
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: TAVOLO
fill Descrizione: Tavolo su misura
fill Prezzo: 200
pick A magazzino: No
keys Ctrl+S
see Salvato
close
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00007
fill Data: 12/03/2026
fill-cell 1 Articolo: TAVOLO
fill-cell 1 Quantità: 10
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Genera Intrastat
pick Sezione: Cessioni
pick Crea le schede: Sì
press Genera
press Avvia
see non sono dichiarati
see TAVOLO
