// A file with a firm's own layouts, which prints take instead of the program's while it lives.
#pragma once

#include "kt4/files/small_database.h"
#include "kt4/printing/stored_layout.h"
#include "norvo/session/session.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace norvo {

// Points HOME to the folder while it lives, which is how prints come upon the file. HOME must be
// set beforehand, since the constructor reads it and the destructor puts it back. Where two of
// these overlap, they must end in the reverse order of their start, or HOME is left pointing to a
// test's folder.
class FirmsLayouts {
public:
    explicit FirmsLayouts(const std::string& folder)
        : home(std::getenv("HOME"))
        , path(folder + "/Orvandel/Plindex.pdic")
    {
        ::setenv("HOME", folder.c_str(), 1);
        std::filesystem::create_directories(folder + "/Orvandel");
    }
    ~FirmsLayouts() { ::setenv("HOME", home.c_str(), 1); }

    struct Added {
        std::optional<Code> band;  // none: the body
        Field field;
    };

    // Like one of the program's, but with a body of another name, and with these fields besides.
    void add(Code name, Code like, const std::vector<Added>& fields)
    {
        using namespace printing;
        PageLayout layout;
        ASSERT_EQ(PMLoadPageLayout(veltosrb, like, layout), 0);
        for (const auto& [band, field] : fields) {
            Module& module = *pm_find_id(layout, band.value_or(layout.body));
            // The new field is a copy of the band's first value field, place and font included, so
            // the band must have one.
            BandField shown = *std::ranges::find_if(module.fields, &BandField::is_value);
            shown.kind = static_cast<std::int32_t>(field.id);
            module.fields.push_back(shown);
            // The item goes behind the present end of the record: with 4 bytes so far, a field of
            // 6 gets offset 4 and the record grows to 10. Offsets have 16 bits.
            const auto end = static_cast<std::uint16_t>(module.record.size());
            module.items.push_back({field.id, field.type, field.length, end});
            module.record.resize(end + field.length);
        }
        // The module is renamed before layout.body, because it is looked up by the old name. Both
        // wait until the loop is over, which finds the body by that name too.
        pm_find_id(layout, layout.body)->id = id("MINE");
        layout.body = id("MINE");
        layouts.emplace_back(name, layout);
        // The whole file is written anew, with the layouts added so far.
        store();
    }

    // In a band of the last layout that was added.
    void add_logo(Code band, const Rect& place, std::string_view picture)
    {
        // Needs a layout added before. The field carries just the picture's number, and the file
        // holds the picture under the same number.
        printing::BandField shown {.kind = printing::field_kind::picture, .place = place};
        shown.add_number(logo_id);
        pm_find_id(layouts.back().second, band)->fields.push_back(shown);
        logo = picture;
        store();
    }

private:
    // A failed assertion returns at once, so the file is then incomplete and the test is marked as
    // failed.
    void store() const
    {
        using namespace printing;
        SRResFile file;
        SDB pictures;
        SDBCreate(pictures);
        ASSERT_GT(SDBNewHFile(pictures, id("pict"), logo_id, 0, "Logo", logo), 0);
        ASSERT_EQ(create_store(file, path, id("NORS"), id("PDIC"), store_flag::replace), 0);
        ASSERT_GE(SDBSaveToSR(pictures, file), 0);
        // The numbers run on from layout to layout because the modules share one file: two layouts
        // of three modules take 1 to 3 and 4 to 6. Starting again at 1 would use numbers that the
        // first layout refers to.
        Code number = 0;
        for (const auto& [name, layout] : layouts) {
            std::vector<Code> modules;
            for (const Module& module : layout.modules) {
                modules.push_back(++number);
                ASSERT_GE(SRAddResource(file, module_resource, static_cast<std::int32_t>(number),
                              stored_module(module)),
                    0);
            }
            ASSERT_GE(SRAddResource(file, layout_resource, static_cast<std::int32_t>(name),
                          stored_layout(layout, modules)),
                0);
        }
        // The file is closed before add or add_logo returns, so a print can open it right after.
        ASSERT_GE(SRCloseResFile(file), 0);
    }

    static constexpr std::int32_t logo_id = 7;

    const std::string home;
    const std::string path;
    std::vector<std::pair<Code, printing::PageLayout>> layouts;
    std::string logo;
};

}
