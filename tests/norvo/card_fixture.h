// A company archive in a folder of its own, and cards that are worked on without a window.
#pragma once

#include "database/client.h"
#include "database/engine.h"
#include "norvo/cards/open_card.h"
#include "norvo/session/registry.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <string>
#include <unistd.h>

namespace norvo {

// A card with a form's fields, in its own memory.
class Sheet {
public:
    Sheet(const archinfo& archive, std::span<const Field> form_only = {})
        : card(archive)
    {
        for (const auto fields : {archive.definition->fields, form_only})
            for (const Field& field : fields) {
                form.items.push_back(
                    {field.id, field.type, field.length, static_cast<std::uint16_t>(form.record_length)});
                form.record_length += field.length;
            }
        form.fields.resize(form.items.size());
        record.resize(static_cast<std::size_t>(form.record_length));
        card.attach(form, {form.items, record});
    }

    CardLogic& fields() { return *card.logic; }
    std::string text(FieldId field) { return card.logic->text(field); }
    std::int64_t number(FieldId field) { return card.logic->number(field); }

    // As a person does: types or chooses, and leaves the field. Answers what the field says.
    std::int32_t type(FieldId field, std::string_view text)
    {
        fields().set_text(field, text);
        return card.field_changed(field);
    }
    std::int32_t choose(FieldId field, int place)
    {
        fields().set_number(field, place);
        return card.field_changed(field);
    }

    forms::Form form;
    std::vector<std::byte> record;
    OpenCard card;
};

class Cards : public testing::Test {
protected:
    Cards()
    {
        zrt_udp = {};
        std::string name = (std::filesystem::temp_directory_path() / "norvo-XXXXXX").string();
        folder = mkdtemp(name.data());
        const std::string path = folder / "Prova.SOLV";
        EXPECT_EQ(database::create_archive(path), 0);
        EXPECT_EQ(ZRTServerLoadCompanyEx(path, 0, 0, 0), 0);
        EXPECT_GT(ZRTInternalLogin(0), 0);
        EXPECT_EQ(open_registry(), 0);
    }
    ~Cards() override
    {
        close_registry();
        ignore(ZRTLogout(), "closing");
        ZRTServerUnloadCompany(0, 0);
        std::filesystem::remove_all(folder);
    }

    const archinfo& archive(Code code) { return *getnamedarchinfo(code); }

    std::filesystem::path folder;
};

}
