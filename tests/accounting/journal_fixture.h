// The journal's card without its window, typed into as a person would.
#pragma once

#include "norvo/accounting/journal/journal_card.h"
#include "tests/accounting/ledger_fixture.h"

namespace norvo {

// Tests call begin, then add_line for each VAT row, then save. Values go through the sheet's
// enter, where 0 stands for an accepted value, so a refused one shows where it is typed and not at
// the save.
class JournalCards : public Ledger {
protected:
    explicit JournalCards(const std::string& seed = "emilia")
        : Ledger(seed)
    {
        // Of no country: they suit purchases in Italy and those in the Union
        for (const char* const code : {supplier, "F00005"})
            change(DBCF::by_code(code), [](auto& party) { party.set(DBCF::CFCI, 0); });
    }

    CardLogic& card() { return sheet.fields(); }
    template <class Field, class Value> std::int32_t type(const Field& field, const Value& value)
    {
        return sheet.enter(field, value);
    }
    template <class Field, class Value> std::int32_t type(Row& row, const Field& field, const Value& value)
    {
        return Sheet::enter(row, field, value);
    }

    // Without a party it stops after the reason, so a document passed alone is ignored.
    void begin(
        int entry_type, std::string_view reason, std::string_view party = {}, std::string_view document = {})
    {
        sheet.card.start_new(entry_type);
        EXPECT_EQ(type(DBPN::date, march(15)), 0);
        EXPECT_EQ(type(DBPN::reason, reason), 0);
        if (party.empty())
            return;
        EXPECT_EQ(type(journal::MOCF, party), 0);
        card().set(DBPN::document, document);
        EXPECT_EQ(type(DBPN::document_date, march(15)), 0);
    }
    Row& add_line(std::string_view account, std::string_view taxable, std::string_view code)
    {
        Row& row = card().rows().add();
        EXPECT_EQ(type(row, journal::line_account, account), 0);
        EXPECT_EQ(type(row, DBRN::taxable, euro(taxable)), 0);
        EXPECT_EQ(type(row, DBRN::vat_code, code), 0);
        return row;
    }
    std::int32_t save()
    {
        // EXPECT_EQ lets the test go on, so the card is saved even when check answers something
        // else, and the caller judges the code of the save.
        EXPECT_EQ(sheet.card.check(), 0);
        return sheet.card.save().code;
    }

    // Built after the base class, so the seeded books are there already, but before the
    // constructor's body, which changes the two parties.
    Sheet sheet {archive(DBPN::code)};
};

}
