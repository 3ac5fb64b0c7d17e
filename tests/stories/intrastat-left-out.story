# Goods that came after the run of their period wait for the next one: who deletes their document or movement before is told.
today 31/03/2026
begin in european
steps generate
    choose Contabilità > Genera Intrastat
    pick Sezione: #
    pick Crea le schede: Sì
    press Genera
    press Avvia
    keys Return
    close
    close
do generate: Acquisti
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00007
fill Data: 12/03/2026
fill-cell 1 Articolo: MOKA
fill-cell 1 Quantità: 10
keys F9
press Salva così
keys Return Return Escape
do generate: Cessioni
keys Ctrl+N
fill Cliente: C00007
fill Data: 20/03/2026
fill-cell 1 Articolo: MOKA
fill-cell 1 Quantità: 7
keys F9
press Salva così
keys Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 15/02/2026
fill Causale: ACQ
fill Cliente/fornitore: F00006
fill-cell 1 Articolo: MOKA
fill-cell 1 Quantità: 5
fill-cell 1 Valore unitario: 10
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

choose Vendite > Elenco dei documenti
pick Documenti: Tutti
pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
press Stampa
press Stampa ed elimina
press Avvia
see FT 2
not see FT 1
picture intrastat-left-out
press Elimina
see Documenti eliminati: 2.
keys Return
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Schede degli articoli
pick Tipo di stampa: Definitiva
press Stampa
keys Shift+Ctrl+Return
press OK
press Rendi definitiva
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Consolidamento delle giacenze
press Consolida
see del 15/02/2026
not see del 12/02/2026
press Annulla
close
choose Contabilità > Genera Intrastat
pick Crea le schede: Sì
press Genera
press Avvia
see Schede Intrastat create: 1.
keys Return
printed MOKA | 50,00
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Consolidamento delle giacenze
press Consolida
press Avvia
see Movimenti consolidati
keys Return
quit
