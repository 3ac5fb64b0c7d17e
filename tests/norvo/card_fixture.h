// A company archive in a folder of its own, and cards that are worked on without a window.
#pragma once

#include "database/client.h"
#include "database/engine.h"
#include "database/records.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/conversions.h"
#include "norvo/cards/makers.h"
#include "norvo/cards/open_card.h"
#include "norvo/cards/rows.h"
#include "norvo/session/company_records.h"
#include "norvo/session/paths.h"
#include "norvo/session/registry.h"
#include "norvo/shell/areas.h"
#include "rules/settings.h"
#include "tests/files/scratch.h"

#include <gtest/gtest.h>

#include <array>
#include <filesystem>
#include <string>

namespace norvo {

// A card with the forms that its window has.
class Sheet {
public:
    explicit Sheet(const archinfo& archive)
        : card(archive)
    {
    }

    CardLogic& fields() { return *card.logic; }
    // The definition of the card's first part only. front() needs the list of parts to hold at
    // least one.
    const forms::Form& form() const { return card.forms().parts().front().definition; }
    std::string text(FieldId field) { return card.logic->text(field); }
    std::int64_t number(FieldId field) { return card.logic->number(field); }

    // As a person does: types or chooses, and leaves the field. Answers what the field says.
    std::int32_t type(FieldId field, std::string_view text)
    {
        // The value goes in first, because field_changed is given only the field's id and has to
        // find the new value on the card.
        fields().set_text(field, text);
        return card.field_changed(field);
    }
    std::int32_t choose(FieldId field, int place)
    {
        fields().set_number(field, place);
        return card.field_changed(field);
    }
    // Returns nothing because the ASSERT macros leave their function with a plain return. A failed
    // show therefore skips edit, but the calling test goes on.
    void edit(std::int32_t record)
    {
        ASSERT_GE(card.show(record), 0);
        ASSERT_GE(card.edit(), 0);
    }
    template <class Field, class Value> std::int32_t enter(const Field& field, const Value& value)
    {
        fields().set(field, value);
        return card.field_changed(field.id);
    }
    // For a field in a row: the row takes the value and answers for it through typed, without
    // going through field_changed.
    template <class Field, class Value>
    static std::int32_t enter(Row& row, const Field& field, const Value& value)
    {
        row.set(field, value);
        return row.typed(field);
    }

    OpenCard card;
};

// Brings up the global session state for each test and takes it down again. The constructor checks
// with EXPECT, since ASSERT can't return from a constructor, so a failed step is reported and the
// next ones still run.
class Cards : public testing::Test {
protected:
    // An archive without any record, or a copy of one of tests/seeds with its company open.
    explicit Cards(const std::string& seed = {})
    {
        // zrt_udp is global, so it's emptied of what an earlier test in the same process left. The
        // company record then gets blanks instead of zero bytes.
        zrt_udp = {};
        zrt_udp.company_record.fill(std::byte {' '});
        xx_do_local_set({});
        const std::string path = scratch / "Prova.SOLV";
        if (seed.empty())
            EXPECT_EQ(database::create_archive(path), 0);
        else
            std::filesystem::copy_file(resource_file("seeds/" + seed + ".SOLV"), path);
        EXPECT_EQ(ZRTServerLoadCompanyEx(path, 0, 0, 0), 0);
        EXPECT_GT(ZRTInternalLogin(0), 0);
        EXPECT_GE(SROpenResFile(resources, resource_file("norvo.res"), store_flag::read), 0);
        EXPECT_GE(LoadProgDict(), 0);
        // The forms are given the address of a member of this fixture, which is why the destructor
        // withdraws it before the members go.
        forms::install_resources(&resources);
        install_conversions();
        install_archives(std::array {ArchiveMaker {id("TBZO"), nullptr, nullptr}});  // tests try rules on it
        install_areas();
        EXPECT_EQ(open_registry(), 0);
        if (!seed.empty())
            open_company();
    }
    ~Cards() override
    {
        // This body runs before resources is destroyed, so the forms never hold a pointer to a
        // dead object. The logout comes before the company it belongs to is unloaded.
        forms::install_resources(nullptr);
        close_registry();
        ignore(ZRTLogout(), "closing");
        ZRTServerUnloadCompany(0, 0);
    }

    const archinfo& archive(Code code) { return *getnamedarchinfo(code); }

    static void open_company()
    {
        // Company 1 becomes the current one before its data are copied into zrt_udp. Settings and
        // lists are worked out last, when those copies are filled.
        EXPECT_GE(ZRTClientSetCurrentAzienda(1), 0);
        EXPECT_GE(ZRTUpdate_Local_CmmnData(zrt_udp.common), 0);
        EXPECT_GE(ZRTUpdate_Local_Systatus(zrt_udp.status), 0);
        EXPECT_GE(ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes), 0);
        EXPECT_GE(ZRTGetRecordFromRecID(id("TBUT"), 1, zrt_udp.company_record), 0);
        set_calculation_settings();
        update_cmmn_lists();
    }
    static void change_settings(const std::function<void(RecordRef<SYST::Stored>)>& change)
    {
        // Read afresh, so that the change starts from what is stored and not from an older copy in
        // zrt_udp. The calculation settings are renewed only after a successful write.
        ASSERT_GE(ZRTUpdate_Local_Systatus(zrt_udp.status), 0);
        change(company_status());
        ASSERT_GE(ZRTWrite_Systatus(zrt_udp.status), 0);
        set_calculation_settings();
    }
    template <class Of> static void change(const KeyValue<Of>& key, const auto& how)
    {
        auto record = find_record(key);
        // A missing record ends the change here, before how could touch it.
        ASSERT_GE(record.result, 0);
        how(record);
        ASSERT_GE(store_record(record), 0);
    }
    template <class Of> static void change(const KeyValue<Of>& key, const auto& field, const auto& value)
    {
        // With three arguments this overload wraps the field and value in a function and passes it
        // to the one above.
        change(key, [&](auto& record) { record.set(field, value); });
    }

    Scratch scratch;
    SRResFile resources;
};

}
