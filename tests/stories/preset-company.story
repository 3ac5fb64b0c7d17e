# Nobody fills a table first: the preset company offers terms, VAT codes and carriers at once.
today 12/03/2026
start
press Avanti
fill Ragione sociale: Emilia Forniture
press Avanti
press Avanti
press Avanti
fill Nome dell'archivio: PROVA
press Avanti
press Avanti
press Avanti
press Conferma
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Ferramenta Bianchi
fill Pagamento:
keys Shift+Tab F4
open Bonifico 60 giorni fine mese
field Pagamento: BB60FM
fill Aliquota IVA:
keys Shift+Tab F4
open Dichiarazione d'intento
field Aliquota IVA: N3.5
fill Vettore:
keys Shift+Tab F4
open GLS
field Vettore: 02
press Salva
press Annulla
row 1: C00001 Ferramenta Bianchi
