// What the program finds in the built files: one file makes a table, and no form loses a stored field.
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/files/named_table.h"
#include "kt4/files/record_text.h"
#include "kt4/forms/definitions.h"
#include "kt4/forms/look.h"
#include "tests/tools/scratch_sources.h"

#include <gtest/gtest.h>

#include <cstring>
#include <filesystem>
#include <map>
#include <ranges>
#include <regex>
#include <set>

// Reads a stored layout: a head of 12 bytes, whose first 16 bits give the number of items, then
// the items one after another. They are copied as raw memory, so Kt2DataItem must match the stored
// form byte for byte. The copy also avoids reading items at an address that may not be aligned for
// them.
static std::vector<Kt2DataItem> stored_items(std::span<const std::byte> layout)
{
    static constexpr std::size_t head = 12;
    std::vector<Kt2DataItem> items(load_little<std::uint16_t>(layout.data()));
    std::memcpy(items.data(), layout.data() + head, items.size() * sizeof(Kt2DataItem));
    return items;
}

TEST(Compiler, makes_a_table_of_one_file)
{
    ScratchSources sources;
    sources.write("archives/TBZZ.yaml", colours());
    ASSERT_EQ(sources.build(), std::vector<std::string>());

    SRResFile resources;
    ASSERT_GE(SROpenResFile(resources, sources.shared() + "/norvo.res", store_flag::read), 0);
    forms::install_resources(&resources);
    forms::WindowData list, card;
    // The source gives only one number for the window, 9100 for the list; the card stands 10000
    // higher.
    EXPECT_GE(forms::load(id("WCDA"), 9100, forms::read_window_data, list), 0);
    EXPECT_GE(forms::load(id("WCDA"), 19100, forms::read_window_data, card), 0);
    EXPECT_EQ(card.title, "Colori");
    std::vector<forms::Member> members;
    ASSERT_GE(forms::load(id("MEMB"), 1, forms::read_members, members), 0);
    EXPECT_EQ(std::ranges::count(members, id("FMZZ"), &forms::Member::id), 1);
    forms::StoredMenu menu;
    ASSERT_GE(forms::load(id("MENU"), 1500, forms::read_menu, menu), 0);
    // Relies on the tables being the last line of this menu. A line added after them in the
    // sources breaks the test here.
    ASSERT_EQ(menu.items.back().title, "&Tabelle");
    const std::int32_t tables = menu.items.back().submenu;
    // The menu is emptied as it is handed in, so that no line of the first menu can be counted in
    // the second. The submenu's number had to be saved before that.
    ASSERT_GE(forms::load(id("MENU"), tables, forms::read_menu, menu = {}), 0);
    EXPECT_EQ(std::ranges::count(menu.items, id("TCOL"), &forms::StoredMenu::Item::code), 1);
    forms::install_resources(nullptr);

    SRResFile dictionary;
    ASSERT_GE(SROpenResFile(dictionary, sources.shared() + "/NorvoDic.vdic", store_flag::read), 0);
    ATTable rights;
    ASSERT_GE(ATLoad(rights, dictionary, id("cstr"), static_cast<std::int32_t>(id("ACTS"))), 0);
    EXPECT_EQ(ATGet(rights, static_cast<std::int32_t>(id("TBZZ"))), "Colori");
    ATUnload(rights);
    IEMType import;
    ASSERT_GE(IEMLoadType(import, dictionary, static_cast<std::int32_t>(id("IMZZ"))), 0);
    ASSERT_EQ(import.columns.size(), 3u);
    EXPECT_EQ(import.columns[2].path, std::vector {static_cast<std::int32_t>(id("ZZdt"))});
    // The date begins at byte 68 of the record and takes 2 bytes, as in the source.
    EXPECT_NE(sources.generated("TBZZ.h").find("holds::Date> ZZdt {{id(\"ZZdt\"), 68, 2"), std::string::npos);
}

// The longest of them has hardly more letters than lines.
TEST(Compiler, gives_each_line_of_a_menu_its_letter)
{
    ScratchSources sources;
    ASSERT_EQ(sources.build(), std::vector<std::string>());
    SRResFile resources;
    ASSERT_GE(SROpenResFile(resources, sources.shared() + "/norvo.res", store_flag::read), 0);
    forms::install_resources(&resources);
    forms::StoredMenu menu;
    ASSERT_GE(forms::load(id("MENU"), 1600, forms::read_menu, menu), 0);
    std::set<char32_t> letters;
    // Lines without a title have no letter to give and would otherwise count as clashes. For the
    // rest, insert answers false when an earlier line already has the letter.
    for (const auto& line :
        menu.items | std::views::filter([](const auto& one) { return !one.title.empty(); }))
        EXPECT_TRUE(letters.insert(forms::caption(line.title).access).second) << line.title;
    // One line without a letter would go into the set as 0 and pass the loop, since only a second
    // one clashes.
    EXPECT_FALSE(letters.contains(0));
    forms::install_resources(nullptr);
}

TEST(Compiler, the_foot_of_all_cards_answers_the_same_keys)
{
    ScratchSources sources;
    const std::filesystem::path shared = sources.shared();
    ASSERT_EQ(compiler::build({DATA_FOLDER, shared, shared / "generated"}), std::vector<std::string>());
    SRResFile resources;
    ASSERT_GE(SROpenResFile(resources, shared / "norvo.res", store_flag::read), 0);
    forms::install_resources(&resources);
    std::map<std::string, char32_t> keys;
    for (const int card : {12500, 12520, 14500, 14520, 14560, 15550, 15560, 15595}) {
        forms::WindowDescriptor window;
        ASSERT_GE(forms::load(id("WMDE"), card, forms::read_descriptor, window), 0) << card;
        const auto foot = std::ranges::find(window.objects, id("buts"), &forms::WindowObject::id);
        ASSERT_NE(foot, window.objects.end()) << card;
        for (const forms::Button& button : std::get<forms::ButtonsData>(foot->data).buttons) {
            const forms::Caption title = forms::caption(button.title);
            // emplace keeps the letter from the first card that has this title and returns that
            // entry, so each later card is compared with the first. A button that stands on one
            // card only agrees with itself.
            EXPECT_EQ(keys.emplace(title.text, title.access).first->second, title.access)
                << title.text << ' ' << card;
        }
    }
    // If no card had this button, the lookup would add it with 0 and the comparison would fail.
    EXPECT_EQ(keys["Precedente"], U'P');
    forms::install_resources(nullptr);
}

TEST(Compiler, a_panel_has_a_word_for_each_control)
{
    ScratchSources sources;
    // The objects are numbered in the order written, the pane's content after the pane: TIPO 0,
    // ORDI 1, ZOOM 2, TOOL 3, VIEW 4, PAGE 5. The checks below go by these places.
    sources.write("panels/VIEW.yaml", R"(panel: VIEW
name: Anteprima
window: 9200
content:
  combo TIPO: {title: Tipo di stampa, list: lmag}
  combo ORDI: {title: Ordine, list: lmag, length: 20}
  bar ZOOM: {title: Zoom, from: 25, to: 400}
  palette TOOL: [Prima ctrl+P, Ultima]
  pane VIEW:
    height: 200
    content:
      drawing PAGE: {height: 800}
)");
    ASSERT_EQ(sources.build(), std::vector<std::string>());
    SRResFile resources;
    ASSERT_GE(SROpenResFile(resources, sources.shared() + "/norvo.res", store_flag::read), 0);
    forms::install_resources(&resources);
    forms::WindowDescriptor window;
    ASSERT_GE(forms::load(id("WMDE"), 9200, forms::read_descriptor, window), 0);
    forms::install_resources(nullptr);
    ASSERT_EQ(window.objects.size(), 6u);
    const auto& order = std::get<forms::ComboData>(window.objects[1].data);
    EXPECT_EQ(order.title, "Ordine");
    // Each combo takes 4 bytes of the window's data: TIPO has 0 to 3, ORDI begins at 4, and the
    // whole is 8. The bar, the palette and the pane add nothing.
    EXPECT_EQ(order.user_data, 4);
    EXPECT_EQ(order.edit_length, 20);
    EXPECT_EQ(window.user_data_length, 8);
    EXPECT_EQ(std::get<forms::ControlData>(window.objects[2].data).maximum, 400);
    EXPECT_EQ(std::get<forms::PaletteData>(window.objects[3].data).tools.at(0).keys[0],
        'P' | forms::button_key::command);
    // The pane shows 200 but must reach over the whole drawing, which alone is 800 high.
    EXPECT_GT(std::get<forms::PaneData>(window.objects[4].data).extent.height, 800);
    EXPECT_EQ(window.objects[5].father, 4);
}

// A card is saved by copying its form back into the record, field by field.
TEST(Compiler, every_stored_field_survives_the_way_through_its_forms)
{
    ScratchSources sources;
    std::filesystem::path shared = sources.shared();
    ASSERT_EQ(compiler::build({DATA_FOLDER, shared, shared / "generated"}), std::vector<std::string>());
    SRResFile resources, dictionary;
    ASSERT_GE(SROpenResFile(resources, shared / "norvo.res", store_flag::read), 0);
    ASSERT_GE(SROpenResFile(dictionary, shared / "NorvoDic.vdic", store_flag::read), 0);
    forms::install_resources(&resources);

    int checked = 0;
    for (const auto& entry :
        std::filesystem::directory_iterator(std::filesystem::path(DATA_FOLDER) / "archives")) {
        const std::string name = entry.path().stem();
        const std::string text = contents_of(entry.path());
        // Matches only a form whose id stands on the very next line. Archives without such a form
        // are passed over, and the floor at the end shows if that becomes too many.
        static const std::regex form_line("\nform \\w+:\n  id: (\\d+)");
        // The matches point into text and don't copy it, so text must live as long as they are
        // used.
        const std::vector<std::smatch> found {
            std::sregex_iterator(text.begin(), text.end(), form_line), std::sregex_iterator()};
        if (found.empty())
            continue;

        // The layout is named ZR and the last two letters of the archive: TBCF gives ZRCF. The
        // casts keep a character above 127 from spreading its sign over the other letters.
        const Code layout_name
            = id("ZR\0\0") | static_cast<unsigned char>(name[2]) << 8 | static_cast<unsigned char>(name[3]);
        std::span<const std::byte> layout;
        ASSERT_GE(SRLoadResource(dictionary, id("zrtc"), static_cast<std::int32_t>(layout_name), layout), 0)
            << name;
        const auto items = stored_items(layout);
        std::vector<std::byte> record(load_little<std::uint16_t>(layout.data() + 2));
        // A pattern that is never zero and changes from byte to byte, so that a blanked or shifted
        // field shows: byte 28 gets 'C', byte 29 'D'.
        for (std::size_t i = 0; i < record.size(); ++i)
            record[i] = static_cast<std::byte>('A' + i % 26);
        std::vector<std::byte> saved = record;
        // Clears the stored fields in the copy. Whatever agrees with the record afterwards has
        // come back through a form.
        ZeroKt2Image({items, saved});
        for (const std::smatch& line : found) {
            forms::Form form;
            ASSERT_GE(forms::load(id("FORM"), std::stoi(line[1]), forms::read_form, form), 0) << name;
            std::vector<std::byte> shown(static_cast<std::size_t>(form.record_length));
            // There and back: the record fills a fresh form, then the form fills the saved record.
            // The second copy goes into the same saved record for all forms, so a field needs to
            // stand in only one of them.
            CopyKt2Image({items, record}, {form.items, shown});
            CopyKt2Image({form.items, shown}, {items, saved});
        }
        for (const Kt2DataItem& item : items)
            EXPECT_EQ(std::memcmp(&record[item.offset], &saved[item.offset], item.length), 0)
                << name << " loses " << code_text(item.id);
        ++checked;
    }
    EXPECT_GT(checked, 30);
    forms::install_resources(nullptr);
}

// ---- Menus that texts name

namespace {

// "Vendite" or "Vendite > Stampe", and what stands below it.
using Menus = std::map<std::string, std::vector<std::string>>;

// Fills menus from the menu with this number downwards, with the path as key and "" for the top.
// It calls itself for submenus, so the sources must not let a menu contain itself. A failed ASSERT
// leaves only the call it stands in.
void read_below(int number, const std::string& path, Menus& menus)
{
    forms::StoredMenu menu;
    ASSERT_GE(forms::load(id("MENU"), number, forms::read_menu, menu), 0) << path;
    for (const auto& line : menu.items) {
        std::string title = forms::caption(line.title).text;
        // The ellipsis takes three bytes in UTF-8, so its whole size is cut off; texts name the
        // line without it.
        if (title.ends_with("…"))
            title.resize(title.size() - std::string_view("…").size());
        if (title.empty())
            continue;
        menus[path].push_back(title);
        if (line.submenu)
            read_below(line.submenu, path.empty() ? title : path + " > " + title, menus);
    }
}

std::string in_one_line(const std::filesystem::path& file)
{
    // Texts may write the arrow as an entity and break a path over two lines. Both are evened out,
    // so that " > " can be searched for as it is.
    const std::string text = std::regex_replace(contents_of(file), std::regex("&gt;"), ">");
    return std::regex_replace(text, std::regex("\\s+"), " ");
}

// Follows the menus from there; what no menu has, or nothing.
std::string lost_step(const Menus& menus, std::string path, std::string_view text)
{
    constexpr std::string_view between = " > ";
    // Each round takes one step down. It ends in success when no " > " follows or when the line
    // reached has no menu below it. With "Stampe" below "Vendite", the text " > Stampe del mese"
    // moves the path to "Vendite > Stampe" and stops at " del mese".
    while (text.starts_with(between) && menus.contains(path)) {
        text.remove_prefix(between.size());
        // One title may begin another, so the longest that fits wins; the shorter would leave the
        // rest of the name behind and lose the next step.
        std::string longest;
        for (const std::string& title : menus.at(path))
            if (text.starts_with(title) && title.size() > longest.size())
                longest = title;
        if (longest.empty())
            return path + " > " + std::string(text.substr(0, 30));
        path += " > " + longest;
        text.remove_prefix(longest.size());
    }
    return {};
}

}

TEST(Texts, name_menu_lines_where_they_are)
{
    ScratchSources sources;
    const std::filesystem::path shared = sources.shared();
    ASSERT_EQ(compiler::build({DATA_FOLDER, shared, shared / "generated"}), std::vector<std::string>());
    SRResFile resources;
    ASSERT_GE(SROpenResFile(resources, shared / "norvo.res", store_flag::read), 0);
    forms::install_resources(&resources);
    Menus menus;
    read_below(1, "", menus);
    forms::install_resources(nullptr);
    menus["Manutenzione > Elaborazioni"].push_back("Apri un nuovo esercizio");  // while there is none

    int found = 0;
    // The empty name stands for the data folder itself, the other for the program beside it.
    for (const char* folder : {"", "../norvo"})
        for (const auto& entry :
            std::filesystem::recursive_directory_iterator(std::filesystem::path(DATA_FOLDER) / folder)) {
            if (!entry.is_regular_file())
                continue;
            const std::string text = in_one_line(entry.path());
            for (const std::string& menu : menus.at(""))
                for (std::size_t at = text.find(menu + " > "); at != std::string::npos;
                     at = text.find(menu + " > ", at + 1), ++found)
                    EXPECT_EQ(lost_step(menus, menu, std::string_view(text).substr(at + menu.size())), "")
                        << entry.path().filename();
        }
    EXPECT_GT(found, 100);
}
