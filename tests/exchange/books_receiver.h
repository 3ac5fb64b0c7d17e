// Stands in for the program that receives the exported books. It reads a folder by its "tables.map" alone,
// turns the files into UTF-8 and into tables of a database, and holds names and kinds of values against what
// it expects. It knows nothing of how the files are made.
//
// A table has the name that the file gives, that of nested rows is "QX_AccordiQuadro/@rows", and each row
// there has its head's `id` in `head`. Columns go by their names without the table's.
#pragma once

#include "tests/exchange/books_columns.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>
#include <iconv.h>
#include <iterator>
#include <map>
#include <set>
#include <sqlite3.h>
#include <sstream>
#include <string>
#include <vector>

// Loads the files that a folder's index lists into an in-memory SQLite database as it is
// constructed, and then answers questions about them in SQL. Each file's text is parked in a
// scratch table `file`, from which take_rows() spreads the rows over a table of their own, calling
// itself for nested rows. Steps and checks pass through ask(), so most comparisons are between
// strings. The column list in `expected` decides which tables are known, and in what order and
// kind their values must come.
class BooksReceiver {
public:
    explicit BooksReceiver(const std::string& folder)
    {
        EXPECT_EQ(sqlite3_open(":memory:", &database), SQLITE_OK);
        std::ifstream map(folder + "/tables.map");
        EXPECT_TRUE(map.good()) << "there is no index";
        std::string line;
        // The flag outlives the line that sets it: company lines count until the next line that
        // begins with '['.
        for (bool in_companies = false; std::getline(map, line);) {
            if (line.starts_with('['))
                in_companies = line == "[aziende]";
            // Only the brackets are cut off, so the line must end with its ']'.
            if (line.starts_with("[QX_"))
                index.push_back(line.substr(1, line.size() - 2));
            else if (in_companies && !line.empty() && !line.starts_with('['))
                companies.push_back(in_utf8(line));
            else if (line.ends_with(".json"))
                take(line, in_utf8(contents(folder + '/' + line)));
        }
        // Counts are compared only after the whole index is read, as several files can add rows to
        // one table.
        for (const std::string& entry : index) {  // which leaves out the article that stands for descriptions
            const std::string table = entry.substr(0, entry.find(' '));
            // The number between the first and the last blank is the count of rows: in "QX_Zone 3
            // 1" the table takes 7 characters, the last blank is at 9, and 9 - 7 - 1 = 1 character
            // from place 8 gives "3".
            EXPECT_EQ(entry.substr(table.size() + 1, entry.rfind(' ') - table.size() - 1),
                ask("SELECT count(*) FROM " + table + (table == "QX_Articoli" ? " WHERE Codice <> '#'" : "")))
                << entry;
        }
    }
    // ask() finalizes each statement before it returns, so none is left open to keep the
    // connection from closing.
    ~BooksReceiver() { sqlite3_close(database); }
    // A copy would close the same connection a second time.
    BooksReceiver(const BooksReceiver&) = delete;
    BooksReceiver& operator=(const BooksReceiver&) = delete;

    // The rows of a query: values parted by '|', rows by a blank line's end. NULL is "null".
    std::string ask(const std::string& query) const
    {
        std::string answer;
        // Stays null if the query can't be prepared. Stepping a null statement yields no row and
        // finalizing it does nothing, so a bad query fails the expectation and answers "".
        sqlite3_stmt* statement = nullptr;
        EXPECT_EQ(sqlite3_prepare_v2(database, query.c_str(), -1, &statement, nullptr), SQLITE_OK)
            << sqlite3_errmsg(database) << ": " << query;
        // Statements without rows, such as CREATE and INSERT, do all their work in the first step
        // and leave the loop at once.
        while (sqlite3_step(statement) == SQLITE_ROW) {
            answer += answer.empty() ? "" : "\n";
            for (int i = 0; i < sqlite3_column_count(statement); ++i) {
                // SQLite owns this text and drops it at the next step, so it is copied into the
                // answer right away.
                const auto* const text = reinterpret_cast<const char*>(sqlite3_column_text(statement, i));
                answer += (i ? "|" : "") + std::string(text ? text : "null");
            }
        }
        sqlite3_finalize(statement);
        return answer;
    }

    // References that lead to no record of the tables that are there: "QX_Zone.code_Agente: A1". Some can't,
    // as the receiver knows: currencies, addresses and the units of rows.
    std::string dangling() const
    {
        std::string all;
        for (const auto& [table, columns] : expected)
            for (const std::string& column : columns.names) {
                // Columns that aren't references are passed over, and so are those with either
                // table absent; missing() tells of the latter.
                const Reference* const to = reference_of(table, column);
                if (!to || !is_there(table) || !is_there(to->table))
                    continue;
                // The columns have no declared type, so a number 3 and a text '3' would differ.
                // Both sides are compared as text for that reason.
                const std::string value = "CAST(\"" + column + "\" AS TEXT)";
                // An empty code and '0' count as no reference, and a NULL drops out because NOT IN
                // gives NULL for it.
                const std::string lost = ask("SELECT DISTINCT " + value + " FROM \"" + table + "\" WHERE "
                    + value + " NOT IN ('', '0') AND " + value + " NOT IN (SELECT CAST(" + to->key
                    + " AS TEXT) FROM " + to->table + ")");
                if (!lost.empty())
                    all += table + '.' + column + ": " + lost + '\n';
            }
        return all;
    }

    // Tables that it knows, and that didn't come.
    std::string missing() const
    {
        // A file without rows still creates its table in take_rows(), so an empty table isn't
        // missing.
        std::string all;
        for (const auto& [table, columns] : expected)
            if (!is_there(table))
                all += table + '\n';
        return all;
    }

    // Fields that go out as whole numbers, by their archives: their places in the record.
    static std::map<std::string, std::set<int>> whole_numbers()
    {
        // Built from the column list alone, so it needs no folder. Tables of the same archive
        // share one set.
        std::map<std::string, std::set<int>> places;
        for (const auto& [table, columns] : known_columns())
            for (std::size_t i = 0; i < columns.names.size(); ++i)
                if (columns.kinds[i] == 'n' && columns.places[i] != 0)
                    places[columns.archive].insert(columns.places[i]);
        return places;
    }

    // Columns in which no row has the value of their own field, though others of that table have it: `values`
    // are those of the archives' fields, by their places. Counts those that have it.
    std::string swapped(const std::map<std::string, std::map<int, std::string>>& values, int& right) const
    {
        std::string all;
        for (const auto& [table, columns] : expected) {
            const auto own = values.find(columns.archive);
            std::string wrong;
            // A table's misses are reported only if at least one of its columns was right. With
            // two columns found and one not, `right` grows by 2 and one line is added; with none
            // found, the lines are dropped. The count is added to and never reset, so the caller
            // must give it a start.
            const int right_before = right;
            for (std::size_t i = 0; own != values.end() && i < columns.names.size(); ++i) {
                const auto value = own->second.find(columns.places[i]);
                if (value == own->second.end())
                    continue;
                // Compared as text, because `values` holds strings while the column may hold
                // numbers.
                const std::string found = ask("SELECT count(*) FROM \"" + table + "\" WHERE CAST(\""
                    + columns.names[i] + "\" AS TEXT) = " + quoted(value->second));
                right += found != "0";
                wrong += found == "0" ? table + '.' + columns.names[i] + ": " + value->second + '\n' : "";
            }
            all += right > right_before ? wrong : "";
        }
        return all;
    }

    std::vector<std::string> files;      // in the order of the index
    std::vector<std::string> index;      // "QX_Zone 3 1"
    std::vector<std::string> companies;  // code and name, with their blanks

private:
    // One index i means the same column in `names`, `kinds` and `places`, and is also the place of
    // its value in each JSON row.
    struct Columns {
        std::string table;  // stands before their names in the files
        std::string archive;
        std::vector<std::string> names;
        // One letter for each column, out of those that expect_kind() knows; another letter makes
        // its lookup throw.
        std::string kinds;
        std::vector<int> places;  // in its records; 0 = worked out
    };

    struct Reference {
        const char* column;  // or what its name begins with
        const char* table;
        const char* key = "Codice";
    };

    // Gives a pointer into a static table, so it stays valid, or null if the column is no
    // reference.
    static const Reference* reference_of(const std::string& table, const std::string& column)
    {
        static constexpr const char* accounts = "QX_SchedeContabili";
        static constexpr const char* parties = "QX_ClientiFornitori";
        static constexpr const char* goods_reasons = "QX_CausaliMagazzino";
        // The first entry that the column begins with wins, so longer beginnings must stand before
        // shorter ones: "code_BancaAzienda" before "code_Banca", "code_AliquotaCompensi" before
        // "code_Aliq", "code_ClienteRiep" before "code_Client". In the other order the longer
        // entry would never be reached.
        static constexpr Reference references[] = {{"code_Azienda", "QX_Aziende"}, {"code_Sede", "QX_Sedi"},
            {"code_Attivita", "QX_Attivita", "NumeroInterno"}, {"code_Esercizio", "QX_Esercizi"},
            {"code_Agente", "QX_Agenti"}, {"code_AliquotaCompensi", "QX_AliquoteCompensiTerzi"},
            {"code_Aliq", "QX_AliquoteIVA"}, {"code_AccordoQuadro", "QX_AccordiQuadro"},
            {"code_Listino", "QX_Listini"}, {"code_CondizionePagamento", "QX_CondizioniPagamento"},
            {"code_CondizioneConsegna", "QX_CondizioniConsegna"}, {"code_BancaAzienda", "QX_BancheAzienda"},
            {"code_Banca", "QX_Banche"}, {"code_CausaleMagazzino", goods_reasons},
            {"code_CausMag", goods_reasons}, {"code_CausOrdFornit", goods_reasons},
            {"code_CausVendBanco", goods_reasons}, {"code_CausResiBanco", goods_reasons},
            {"code_CausaleVendita", goods_reasons}, {"code_CausaleReso", goods_reasons},
            {"code_CausaleCompensi", "QX_CausaliCompensiTerzi"}, {"code_Caus", "QX_CausaliContabili"},
            {"code_TitDep", "QX_TitoliDeposito"},
            {"code_CategoriaProvvigionale", "QX_CategorieProvvigionali"},
            {"code_CategoriaCespite", "QX_CategorieCespiti"},
            {"code_CategoriaMerceologica", "QX_CategorieMerceologiche"},
            {"code_GruppoCategorie", "QX_CategorieMerceologiche"}, {"code_RegistroIVA", "QX_RegistriIVA"},
            {"code_Lotto", "QX_Lotti"}, {"code_CentroCosto", "QX_CentriCosto"},
            {"code_Vettore", "QX_Vettori"}, {"code_Produttore", "QX_Produttori"},
            {"code_GruppoClienteFornitore", "QX_GruppiClientiFornitori"}, {"code_Zona", "QX_Zone"},
            {"code_Percipiente", "QX_Percipienti"}, {"code_Magazzino", "QX_Magazzini"},
            {"code_Commessa", "QX_Commesse"}, {"code_Sconto", "QX_Sconti"},
            {"code_InsDocFiscale", "QX_TipologieDocumenti"}, {"code_Tipologia", "QX_TipologieDocumenti"},
            {"code_Ripart", "QX_RipartCentriCosto"}, {"code_RigaAggregazione", "QX_AggrCentriCosto"},
            {"code_RaggruppamentoConti", "QX_RaggruppamentoConti"}, {"code_Raggr", "QX_RaggruppamentoCEE"},
            {"code_MisuratoreFiscale", "QX_MisuratoriFiscali"},
            {"code_DocumentoFiscale", "QX_DocumentiFiscali", "NumeroInterno"},
            {"code_CompensoTerzi", "QX_CompensiTerzi", "NumeroInterno"}, {"code_Articolo", "QX_Articoli"},
            {"code_CodicePrimario", "QX_Articoli"}, {"code_UnitaMisura", "QX_UnitaMisura"},
            {"code_ClienteRiep", accounts}, {"code_FornitoreRiep", accounts}, {"code_Sott", accounts},
            {"code_Sched", accounts}, {"code_Controp", accounts}, {"code_AcquistiCorr", accounts},
            {"code_Client", parties}, {"code_Fornitore", parties}};
        // In the articles this column leads to another table than the list gives for the same
        // name, so it is tested before the list.
        static constexpr Reference kind_of_article {"code_Tipologia", "QX_TipologieProdotti"};
        if (table == "QX_Articoli" && column == kind_of_article.column)
            return &kind_of_article;
        const auto* const found = std::ranges::find_if(
            references, [&](const Reference& to) { return column.starts_with(to.column); });
        return found == std::end(references) ? nullptr : found;
    }

    // The name is compared as a value, not used as an identifier, so names of nested tables with
    // '/' and '@' work too.
    bool is_there(const std::string& table) const
    {
        return ask("SELECT count(*) FROM sqlite_schema WHERE name = " + quoted(table)) != "0";
    }

    static std::string contents(const std::string& path)
    {
        // Binary, so that the bytes reach the conversion unchanged. A file that can't be opened
        // gives an empty text, which take() then refuses as JSON.
        std::ifstream file(path, std::ios::binary);
        EXPECT_TRUE(file.good()) << path;
        return {std::istreambuf_iterator<char>(file), {}};
    }

    // Takes its text by value because iconv() wants a pointer to characters that aren't const.
    static std::string in_utf8(std::string text)
    {
        const iconv_t conversion = iconv_open("UTF-8", "MACINTOSH");
        // Each Mac Roman byte is one character and takes at most three bytes in UTF-8, so four
        // times the size is enough.
        std::string converted(text.size() * 4, '\0');
        char* in = text.data();
        char* out = converted.data();
        std::size_t left = text.size();
        std::size_t room = converted.size();
        EXPECT_EQ(iconv(conversion, &in, &left, &out, &room), 0u);
        iconv_close(conversion);
        // `room` is what iconv() left unused: 3 bytes with one accented letter get 12, use 4 and
        // leave 8, so 4 remain.
        converted.resize(converted.size() - room);
        return converted;
    }

    // Parses the list: a line that begins with "QX_" opens a table with its name, prefix and
    // archive, and the lines after it hold its columns as words. The list must begin with such a
    // line, as `columns` is null until then.
    static std::map<std::string, Columns> known_columns()
    {
        std::map<std::string, Columns> known;
        std::istringstream lines {std::string(receivers_columns)};
        std::string line;
        Columns* columns = nullptr;
        while (std::getline(lines, line)) {
            std::istringstream words(line);
            std::string word;
            if (line.starts_with("QX_")) {
                words >> word;
                // The pointer stays valid while more tables are added, since a std::map doesn't
                // move its elements.
                columns = &known[word];
                words >> columns->table >> columns->archive;
                continue;
            }
            while (words >> word) {
                // A word like "Codice:t12" gives the name "Codice", the kind 't' and the place 12.
                // The last colon counts, so a name may hold others. Without digits the place is 0.
                const std::size_t colon = word.rfind(':');
                columns->names.push_back(word.substr(0, colon));
                columns->kinds += word[colon + 1];
                columns->places.push_back(std::atoi(word.c_str() + colon + 2));
            }
        }
        return known;
    }

    static std::string quoted(std::string text)
    {
        // Doubles each quote for SQL: l'anno becomes 'l''anno'. The step of 2 passes over the
        // pair, or the same quote would be found again without end.
        for (std::size_t at = 0; (at = text.find('\'', at)) != text.npos; at += 2)
            text.insert(at, "'");
        return '\'' + text + '\'';
    }
    // A JSON path with its SQL quotes: 3 gives '$[3]'.
    static std::string place(std::size_t n) { return "'$[" + std::to_string(n) + "]'"; }

    void take(const std::string& name, const std::string& text)
    {
        files.push_back(name);
        // This scratch table holds one file at a time. take_rows() reads the headers of nested
        // rows from it too, so it must stay until the whole file is taken.
        ask("DROP TABLE IF EXISTS file");
        ask("CREATE TABLE file AS SELECT " + quoted(text) + " AS json");
        // Leaves only this method, so the constructor goes on with the next file.
        ASSERT_EQ(ask("SELECT json_valid(json) FROM file"), "1") << name;
        const std::string table = ask("SELECT json_extract(json, '$.params.tablename') FROM file");
        // What stands before "QX_" in the file's name is ignored; the rest must be the table that
        // the file itself names.
        EXPECT_EQ(name.substr(name.find("QX_")), table + ".json");
        take_rows(table, "$.params.column_names", name,
            "SELECT NULL AS head, value AS json FROM file, json_each(file.json, '$.params.values')");
    }

    // `header` is the JSON path to the description of these rows within the file, and `source` a
    // query that gives `head` and `json` for each of them. Nested groups pass through here with a
    // longer path and their parent's rows as the source.
    void take_rows(const std::string& table, const std::string& header, const std::string& file,
        const std::string& source)
    {
        const auto known = expected.find(table);
        ASSERT_TRUE(known != expected.end()) << "books_columns.h doesn't name " << table << " of " << file;
        const Columns& columns = known->second;
        const auto in_header = [&](const std::string& path) { return quoted(header + path); };

        std::string names;
        // Names with '@' or '.' are expected as they stand, others with the table's prefix. Their
        // order is checked as well, because the values are read by position.
        for (const std::string& column : columns.names)
            names += (names.empty() ? "" : "\n")
                + (column.find_first_of("@.") == column.npos ? columns.table + '.' + column : column);
        EXPECT_EQ(
            ask("SELECT value FROM file, json_each(file.json, " + in_header(".\"@names\"") + ")"), names)
            << file;

        std::string definition;
        std::string values;
        std::map<std::string, int> seen;
        for (std::size_t i = 0; i < columns.names.size(); ++i) {
            // SQLite refuses two columns of one name, so the second becomes "Name2" and the first
            // keeps the plain name for later queries.
            const int times = ++seen[columns.names[i]];
            definition += ", \"" + columns.names[i] + (times > 1 ? std::to_string(times) : "") + '"';
            values += ", json_extract(json, " + place(i) + ")";
        }
        // No types are declared, so values stay as JSON gave them. `json` keeps the whole row for
        // the checks below and for nested rows.
        ask("CREATE TABLE IF NOT EXISTS \"" + table + "\" (id INTEGER PRIMARY KEY, head, json" + definition
            + ")");
        // Marks where this call's rows begin: if the greatest id was 40, the checks and the nested
        // rows look only at 41 and up. An empty table gives 0.
        const std::string before = ask("SELECT coalesce(max(id), 0) FROM \"" + table + '"');
        ask("INSERT INTO \"" + table + "\" SELECT NULL, head, json" + values + " FROM (" + source + ")");
        const std::string taken = " FROM \"" + table + "\" WHERE id > " + before;
        for (std::size_t i = 0; i < columns.names.size(); ++i)
            expect_kind(columns.kinds[i], place(i), taken, file + ' ' + columns.names[i]);

        // A header without "@nested" counts as 0 groups.
        const int nested = std::stoi(
            ask("SELECT coalesce(json_array_length(json, " + in_header(".\"@nested\"") + "), 0) FROM file"));
        // A row holds its columns and then one array for each nested group: 12 columns and 2
        // groups make 14 values, with the groups at places 12 and 13.
        const std::string length = std::to_string(columns.names.size() + static_cast<std::size_t>(nested));
        EXPECT_EQ(ask("SELECT count(*)" + taken + " AND json_array_length(json) <> " + length), "0") << file;
        for (int i = 0; i < nested; ++i) {
            const std::string group = header + ".\"@nested\"[" + std::to_string(i) + ']';
            const std::string id
                = ask("SELECT json_extract(json, " + quoted(group + ".\"@id\"") + ") FROM file");
            // The parent's id becomes `head` of each nested row. Without the bound on the id, rows
            // of earlier files would have their nested rows inserted again.
            take_rows(table + '/' + id, group, file,
                "SELECT parent.id AS head, row.value AS json FROM \"" + table
                    + "\" parent, json_each(parent.json, "
                    + place(columns.names.size() + static_cast<std::size_t>(i)) + ") row WHERE parent.id > "
                    + before);
        }
    }

    // Looks for one value of this call's rows that breaks its kind; an empty answer means that
    // none was found.
    void expect_kind(
        char kind, const std::string& column, const std::string& taken, const std::string& where) const
    {
        const std::string value = "json_extract(json, " + column + ")";
        const std::string type = "json_type(json, " + column + ")";
        // Each condition describes a wrong value. Decimals and dates come as text: "12.50" passes
        // as 'f' and "12,50" doesn't, while 'd' checks only the pattern of digits and hyphens. '?'
        // accepts a JSON null, whose type is 'null', but not a value that is absent.
        const std::map<char, std::string> wrong {{'n', type + " <> 'integer'"}, {'t', type + " <> 'text'"},
            {'f', type + " <> 'text' OR " + value + " GLOB '*[^-0-9.]*' OR " + value + " = ''"},
            {'d', type + " <> 'text' OR " + value + " NOT GLOB '[0-9][0-9][0-9][0-9]-[0-9][0-9]-[0-9][0-9]'"},
            {'?', type + " IS NULL"}};
        // The parentheses are needed because some conditions contain OR, which binds weaker than
        // AND and would let in rows of earlier files.
        EXPECT_EQ(ask("SELECT " + value + taken + " AND (" + wrong.at(kind) + ") LIMIT 1"), "") << where;
    }

    sqlite3* database = nullptr;
    // Filled before the constructor's body runs, which needs it for each file it takes.
    const std::map<std::string, Columns> expected = known_columns();
};
