# The first list of customers names payment terms and price lists that aren't here yet: all of them at once, by code or by name
today 01/09/2026
begin in emilia
make file clienti.csv: Codice,Ragione sociale,Pagamento,Listino;0001,Enoteca Al Pozzo,RIBA 30/60 GG FM 20,7;0002,Osteria Rabò,RIMESSA DIRETTA,8;0003,Bar Sport,ZZ,8;0004,Bar Roma,BB30,Ingrosso
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/clienti.csv
press Importa
press Avvia
see Errori: 4
see Listino «7», «8», «Ingrosso»; Pagamento «RIBA 30/60 GG FM 20», «RIMESSA DIRETTA», «ZZ». Quelle che mancano
press Chiudi

# So does one of articles. What is here isn't named, though its line is refused for something else
make file articoli.csv: Codice,Descrizione,Categoria,Fornitore,IVA,Prezzo;V1,Vite,XX1,Ferramenta Che Non C'è,22,1;V2,Dado,XX2,F00004,22,1;V3,Rondella,,F00004,22,1x
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
see Errori: 3
see così: Categoria «XX1», «XX2»; Fornitore «Ferramenta Che Non C'è». Quelle che mancano
press Chiudi

# A card has one field for telephones, with room for both
make file clienti.csv: Codice,Ragione sociale,Telefono,Cell;0005,Bar Sport,0141 1,333 1
pick Archivio: Clienti e fornitori
file ~/clienti.csv
press Importa
see Cell (scrivilo in «Telefono», dopo l'altro numero)
press Annulla

# Whoever goes on without some columns reads which, however many they are
make file tutto.csv: Codice,Ragione sociale,Alfa,Beta,Delta,Fidelity,Iota,Kappa,Lambda,Omega,Punti,Zeta;0006,Bar Porto,,,,,,,,,,
file ~/tutto.csv
press Importa
see Alfa, Beta, Delta, Fidelity, Iota, Kappa, Lambda, Omega, Punti, Zeta
