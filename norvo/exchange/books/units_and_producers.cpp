// Units of measure and producers, both out of the articles.
#include "kt4/base/text.h"
#include "norvo/exchange/books/tables.h"
#include "norvo/exchange/books/trade_columns.h"
#include "records/DBCF.h"
#include "records/DBMG.h"

#include <unordered_set>

namespace norvo::books {

// ---- Units

inline constexpr std::array<ExportColumn<Unit>, 3> units {{
    {"@numrec", count},
    {"Codice", value<&Unit::code>},
    {"tra_Descrizione", value<&Unit::description>},
}};

// One line in the rows of a unit. The abbreviation only points into the `Unit`, which must outlive
// it.
struct FormOfUnit {
    std::string_view abbreviation;
    rules::Dec coefficient;  // of the second; the first has a bare 1
    bool is_first;
};
inline constexpr std::array<ExportColumn<FormOfUnit>, 3> unit_rows {{
    {"Abbreviazione", value<&FormOfUnit::abbreviation>},
    {"CoefficienteConversione",
        [](JsonRow& out, const auto& unit) {
            if (unit->is_first)
                out.dump_field_bin(1);
            else
                out.dump_field_fixed(unit->coefficient);
        }},
    {"val_UnitaMisFiscale", value<&FormOfUnit::is_first>},
}};

// All on the line of their record.
static constexpr RowsForm unit_form {"[ ", "[ ", "] , ", "] ", "] ", "", ""};

// ---- What articles have

static Unit unit_of(const RecordView<DBMG::Stored>& article)
{
    Unit unit;
    unit.first = to_capitals(article.characters(DBMG::unit));
    unit.second = to_capitals(article.characters(DBMG::second_unit));
    // "kg" and "KG" are the same by now, so such an article has one unit and no conversion.
    if (unit.second == unit.first)
        unit.second.clear();
    // A conversion without a second unit is ignored. Otherwise it would get into the key and split
    // one unit into several.
    if (!unit.second.empty())
        unit.coefficient = article[DBMG::conversion];
    // Keeps the letters as typed and is not part of the key: after "Kg" and then "KG" there is one
    // unit KG, described as "Kg".
    unit.description = article.characters(DBMG::unit);
    return unit;
}

// Articles with the same key share one record of units. Both the gathering and
// `dump_one_unita_misura` must build it here, or articles would not find their unit.
static std::string key_of_unit(const Unit& unit)
{
    rules::Dec coefficient = unit.coefficient;  // 10 and 10,00 are one
    // Drops one decimal at a time while the value stays the same: 2,50 becomes 2,5 and stops
    // there, as no whole number equals it.
    while (coefficient.decimals() > 0 && coefficient.at(coefficient.decimals() - 1) == coefficient)
        coefficient = coefficient.at(coefficient.decimals() - 1);
    return key_of(unit.first, unit.second, coefficient.text());
}

// The first unit alone, or with a number where others have it already: CF, CF0, CF1.
static std::string free_code(const std::string& unit, std::unordered_set<std::string>& codes)
{
    constexpr std::size_t length = 8;
    std::string code = unit;
    // The insertion is the test, so the code that comes out is already taken. The unit is cut to
    // make room for the number: after CARTONE1 comes CARTONE0, and with two digits only six
    // letters stay.
    for (int tries = 0; !codes.insert(code).second; ++tries) {
        const std::string number = std::to_string(tries);
        code = unit.substr(0, length - number.size()) + number;
    }
    return code;
}

// One pass over the articles fills four lists of the run: producers, kinds of units, the units of
// each article, and the units to write.
static void gather_from_articles(Export& run)
{
    std::unordered_set<std::string> codes;
    const auto take = [&](const Filed<DBMG::Stored>& article) {
        const bool is_normal = article[DBMG::kind] == DBMG::normal;
        if (const std::string producer(article.characters(DBMG::producer)); is_normal && !producer.empty())
            run.gathered.producers.add_new(producer, {producer, static_cast<int>(run.company())});
        Unit unit = unit_of(article);
        const bool has_unit = !article.blank(DBMG::unit);
        // Articles with the same pair share one entry. The last value lets articles that aren't
        // normal have any unit in their rows.
        const auto units_of_article = run.gathered.kinds_of_units.insert({has_unit ? unit.first : "PZ",
            has_unit ? to_capitals(article.characters(DBMG::second_unit)) : "", !is_normal});
        // Holds a pointer into `kinds_of_units`, whose entries must therefore stay where they are.
        // The first article with a code keeps it.
        run.gathered.article_units[run.owner_of(DBMG::code)].try_emplace(
            std::string(article.characters(DBMG::MGCD)), &*units_of_article.first);
        // These articles make no unit of their own, though their rows can already be looked up.
        if (!is_normal || !has_unit)
            return;
        const std::string known = key_of_unit(unit);
        if (run.gathered.units.find(known))
            return;
        // Codes are given in the order of the articles, so the first conversion of CF gets the
        // bare code and the next ones get CF0 and CF1.
        unit.code = free_code(unit.first, codes);
        run.gathered.units.add(known, unit);
    };
    // Nothing is added, so it gets no file.
    run.table({.names = {"QX_UnitaMisura", units},
                  .shown = "Creazione Unità di Misura",
                  .companies = Companies::shared_once},
        [&](Table& table) { table.each_record(DBMG::by_code, take); });
}

void dump_one_unita_misura(JsonRow& out, const Exported<DBMG::Stored>& article)
{
    // An article that isn't normal may still find the unit that a normal one has made; if none
    // has, it gets "PZ".
    const Unit* const known = article.source.blank(DBMG::unit)
        ? nullptr
        : article.run.gathered.units.find(key_of_unit(unit_of(article.source)));
    out.dump_field_string(known ? known->code : "PZ");
}

void dump_UNITA_MISURA(Export& run)
{
    // Has to come first: the number of units decides below whether the table gets a turn at all.
    gather_from_articles(run);
    const auto& gathered = run.gathered.units;
    const auto write = [&](Table& table) {
        table.phase(static_cast<int>(gathered.size()));
        for (const Unit& unit : gathered) {
            if (!table.step())
                return;
            // A unit CF with PZ as its second and a conversion of 12 gives two rows: CF with 1,
            // and PZ with 12.
            std::vector<FormOfUnit> forms {{unit.first, {}, true}};
            if (!unit.second.empty())
                forms.push_back({unit.second, unit.coefficient, false});
            table.add(units, unit, [&](JsonRow& out) { out.rows(unit_rows, forms, unit_form); });
        }
    };
    run.table({.names = {"QX_UnitaMisura", units, {{"@rows", {"QX_RigheUnitaMisura", unit_rows}}}},
                  .shown = "Unità di Misura",
                  .companies = Companies::together,
                  .files = Files::one,
                  .breaks = Breaks::flat},
        [&](Table& table) {
            if (gathered.size() > 0)
                table.each_turn(0, [&] { write(table); });
        });
}

// ---- Producers

inline constexpr std::array<ExportColumn<DBCF::Stored>, 4> producers {{
    {"@numrec", count},
    {"Codice", DBCF::CFCD},
    {"RagioneSociale", DBCF::CFDE},
    {"@notes", notes},
}};

void dump_PRODUTTORI(Export& run)
{
    run.table({.names = {"QX_Produttori", producers}, .shown = "Produttori", .files = Files::one},
        [&](Table& table) {
            table.each_gathered(run.gathered.producers, 0, [&](const PartyInCompany& producer, int) {
                // Articles may name a producer whose card isn't found; no record is written for
                // him.
                if (const auto card = run.find(DBCF::by_code(to_utf8(producer.code))))
                    table.add(producers, card);
            });
        });
}

}
