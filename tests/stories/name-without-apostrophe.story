# Who is in a hurry leaves the apostrophe out. Whoever is called so without one comes first.
today 07/09/2026
steps customer
    keys Ctrl+N
    type C
    keys Tab
    type #
    keys Tab Ctrl+S
    see Salvat
steps invoice for
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: #
begin in counter
choose Archivi > Clienti e fornitori
do customer: D'Osvaldo Ugo
do customer: Mangimi Dell'Acqua
do invoice for: dosvaldo
see D'Osvaldo Ugo
close
press Abbandona
do invoice for: dellacqua
see Mangimi Dell'Acqua
close
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
do customer: Dosvaldo Srl
do invoice for: dosvaldo
see Dosvaldo Srl
