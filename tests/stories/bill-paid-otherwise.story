# Bar Aurora has paid the first instalment in cash: its bank receipt isn't sent without a word.
today 31/03/2026
begin in billed
choose Contabilità > Prima nota
keys Ctrl+N
fill Causale: INC
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00001
fill-cell 1 Dare: 1.000,00
fill-cell 1 Avere: 1.000,00
keys Ctrl+S
see Salvato: Registrazione 1
close
close

choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
pick A capo dopo ogni record: Sì
press Stampa
see Effetto nr. 1, Bar Aurora: 984,87, da incassare 0,00
not see Effetto nr. 2
press Lasciali fuori
see Effetto nr. 2, Bar Aurora: 984,86, da incassare 969,73
picture bills-paid-otherwise
press Lasciali fuori
see Nessun effetto da inviare
keys Return

# Who answers with Return leaves out what is paid, and asks for what isn't.
file ~/riba.txt
press Stampa
keys Return Return
press Avvia
press Lascia così
written lines riba.txt: 9
close

file ~/riba.txt
press Stampa
press Chiedili lo stesso
press Chiedili interi
press Avvia
press Lascia così
written lines riba.txt: 16
close

# Most of the second one is paid, too: a plain Return no longer asks for the whole.
choose Contabilità > Prima nota
keys Ctrl+N
fill Causale: INC
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00001
fill-cell 1 Dare: 800,00
fill-cell 1 Avere: 800,00
keys Ctrl+S
see Salvato: Registrazione 2
close
close
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
press Stampa
see Effetto nr. 2, Bar Aurora: 984,86, da incassare 169,73
picture bills-mostly-paid
keys Return
see Nessun effetto da inviare
keys Return

# Bills of other banks' groups aren't in the file, nor in the question.
fill Gruppo bancario: NORD
press Stampa
not see Effetto nr. 1
see Nessun effetto da inviare
keys Return
quit
