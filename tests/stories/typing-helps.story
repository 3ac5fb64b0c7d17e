# Keys that change an amount or a date where it stands, and checks that know the country.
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
fill Trasporto: 5*
field Trasporto: 5.000,00
fill Trasporto: 193627L
field Trasporto: 100,00
fill Trasporto: 7,5E
field Trasporto: 7,50
press Anagrafica
fill Persona fisica: Sì
fill Data di nascita: 280280+
field Data di nascita: 29/02/1980
fill Data di nascita: 010380-
field Data di nascita: 29/02/1980
press Anagrafica
fill Codice ISO: DE
fill Partita IVA: DE123456789
field Partita IVA: 123456789
close
press Abbandona
close
# an amount in one currency
choose Contabilità > Valute
press Nuovo
fill Arrotondamento: 193627l
field Arrotondamento: 100,00
fill Arrotondamento: 12,5*
field Arrotondamento: 12.500,00
