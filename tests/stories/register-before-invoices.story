# The sales register of March is closed while a delivery note still waits for its invoice, which could never bear March's date.
today 16/04/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: FT
fill Data: 12/03/2026
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 4
keys F9 Return Return Escape
keys Ctrl+N
fill Cliente: C00002
fill Tipo: DT
fill Data: 25/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Stampa dei registri IVA
pick Registro: V1 Fatture di vendita
fill al: 31/03/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
see ancora da fatturare o da confermare: 1.
press Annulla
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA periodica
field Liquida fino al: 31/03/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
see ancora da fatturare o da confermare: 1.
press Registra
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 31/03/2026
press Stampa
see Nulla è stato fatturato. Così cambierebbe l'IVA di un periodo già liquidato.
