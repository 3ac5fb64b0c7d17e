# No typed sign vanishes from a number, and rates keep their decimals.
begin in preset
choose Contabilità > Aliquote IVA
press Nuovo
field Operazione: Imponibile
fill Codice: 55
fill Descrizione: Prova
fill Aliquota %: 5.5
field Aliquota %: 5,50
fill Indetraibile %: 250
see tra 0 e 100
fill Indetraibile %: 50
press Salva
press Annulla
close
choose Contabilità > Valute
press Nuovo
fill Cambio in euro: 1.0856
field Cambio in euro: 1,085600
keys Tab
field Cambio in lire: 1.783,5943
fill Arrotondamento: 12345678901234
see Il numero è troppo grande
fill Arrotondamento: 10+5
see Scrivi un numero
field Arrotondamento: 10+5
fill Arrotondamento: 1.234,56
field Arrotondamento: 1.234,56
choose Contabilità > Condizioni di pagamento
press Nuovo
fill Numero di rate: 1,2
see Scrivi un numero intero
focus Numero di rate
field Numero di rate: 1,2
