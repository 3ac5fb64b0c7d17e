# Whoever has typed a last number that is far too high goes on with new cards all the same.
begin in emilia
choose Manutenzione > Impostazioni dell'azienda
keys Ctrl+Up
fill Ultimo cliente o fornitore: 2147483647
press Articoli
pick Proponi il codice degli articoli: sì
fill Ultimo articolo: 2147483647
press Salva
keys Escape
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Forno Neri
press Salva
see Salvato C10000
fill Ragione sociale: Bar Stella
press Salva
see Salvato C10001
keys Escape Escape
choose Magazzino > Articoli
press Nuovo
fill Descrizione: Macinino
press Salva
fill Descrizione: Bollitore
press Salva
see Salvato
keys Escape
see Macinino
see Bollitore
