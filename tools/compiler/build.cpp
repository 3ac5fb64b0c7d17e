/*
 * Turns the YAML sources into two resource stores, generated C++ files and help pages, or returns
 * a list of what is wrong with the sources. Reading comes first and fills the shared members: the
 * common files, then the archives and panels that depend on them. Checks across files follow, then
 * windows and menus are built in memory, and only then is anything written. `attempt` turns a
 * thrown refusal into a line of `refusals`, and the later stages start only while that list is
 * empty.
 */
#include "tools/compiler/build.h"

#include "kt4/forms/look.h"

#include "tools/compiler/archive.h"
#include "tools/compiler/archive_window.h"
#include "tools/compiler/code.h"
#include "tools/compiler/declarations.h"
#include "tools/compiler/dictionary.h"
#include "tools/compiler/form.h"
#include "tools/compiler/help_page.h"
#include "tools/compiler/letters.h"
#include "tools/compiler/menus.h"
#include "tools/compiler/options_window.h"
#include "tools/compiler/pages_window.h"
#include "tools/compiler/prints/layouts.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

namespace compiler {

namespace fs = std::filesystem;

namespace {

// Holds everything that one compile gathers. The steps add to these members and nothing empties
// them in between, so an object serves a single run.
class Build {
public:
    explicit Build(Folders in)
        : folders(std::move(in))
    {
    }

    // The order matters: archives take the lengths of list entries from the dictionary, and panels
    // need the procedures and shared words, all read from data/common. Reading and checking go on
    // after a refusal, so that one run reports as much as it can; building and writing need
    // complete data and don't start after one.
    std::vector<std::string> run()
    {
        read_common();
        read_archives();
        read_panels();
        check_numbers();
        attempt([&] { check_archives(); });
        if (refusals.empty())
            build_windows();
        // The result may replace the list, since the list is empty here.
        if (refusals.empty())
            refusals = page_layouts.read(folders.sources, archives, dictionary);
        if (refusals.empty())
            attempt([&] { write(); });
        return refusals;
    }

private:
    // Only a Refusal is caught; any other exception leaves run(). The work ends where it refused,
    // but what it had stored in the members before that stays there.
    template <class Work> void attempt(const Work& work)
    {
        try {
            work();
        } catch (const Refusal& refusal) {
            refusals.push_back(refusal.message);
        }
    }

    template <class Work> void for_each_source(const std::string& folder, const Work& work)
    {
        // Each file has its own attempt, so a file that refuses costs one line and the next is
        // still read.
        for (const std::string& file : source_files(folders.sources, folder))
            attempt([&] { work(read_source(folders.sources, file), file); });
    }

    // Every file of data/common may have any of these headings, so that each area can keep its own.
    void read_common()
    {
        for_each_source("common", [&](const Node& source, const std::string&) {
            source.allow({"texts", "contexts", "errors", "warnings", "actions", "lists", "settings", "menus",
                "commands", "procedures", "members", "windows"});
            dictionary.read(source);
            // Kept for the end, when the headers of names and the help of commands are written
            // from these nodes.
            common.push_back(source);
            if (const Node section = source.find("menus"))
                menus = section;
            // The commands of all files gather here; add_panel and build_windows add the lines of
            // panels and archives before the menus are read.
            if (const Node section = source.find("commands"))
                std::ranges::move(read_commands(section), std::back_inserter(menu_lines));
            if (const Node section = source.find("procedures"))
                for (const auto& [name, place] : section.pairs())
                    procedures.emplace(name.text(), place.number());
            if (const Node section = source.find("members"))
                read_members(section);
            if (const Node section = source.find("windows")) {
                section.allow({"list", "table", "card", "pages", "panel", "letters"});
                letters = section["letters"];
                panel_words = section["panel"];
                words = {section["list"], section["table"], section["card"], section["pages"]};
            }
        });
    }

    void read_members(const Node& section)
    {
        members_at = section;
        for (const Node& line : section.list()) {
            line.allow({"number", "father", "id", "procedure"});
            members.push_back({line["number"].number(), line["father"].number(), line["id"].code(),
                line["procedure"].number(), 2});
        }
    }

    void read_archives()
    {
        for_each_source("archives", [&](const Node& source, const std::string& file) {
            Archive archive = read_archive(source, folders.sources);
            if ("archives/" + code_text(archive.code) + ".yaml" != file)
                source.refuse("this file must be called " + code_text(archive.code) + ".yaml");
            for (const FormSource& form : archive.forms)
                check_expectations(form);
            check_forms_hold_all(archive);
            // A field with a list gets the length of the longest entry, which only the dictionary
            // knows. All common files must have been read by now, or a list would be taken for
            // missing.
            for (Field& field : archive.fields) {
                if (!field.type.list)
                    continue;
                if (!dictionary.has_list(field.type.list))
                    field.at.refuse("there is no list " + code_text(field.type.list)
                        + "; add it to data/common/lists.yaml");
                field.entry_length = dictionary.longest_entry(field.type.list);
            }
            (archive.is_stored() ? archives : layouts).push_back(std::move(archive));
        });
        // Puts the highest number last, which check_numbers builds on. Being stable, the sort
        // leaves records of equal number in the order they were read. Layouts aren't sorted: they
        // have no number and only get a header.
        std::ranges::stable_sort(archives, {}, &Archive::number);
    }

    // A card is written back field by field: what no form holds would be blanked by every save.
    static void check_forms_hold_all(const Archive& archive)
    {
        if (!archive.has_card() || archive.has_several_forms())
            return;
        // One set for all forms, so a field may stand on any page of the card.
        std::set<Code> held;
        for (const FormSource& form : archive.forms)
            for (const Field& field : form_fields(form))
                held.insert(field.id);
        for (const Field& field : archive.fields)
            if (!field.keep && !held.contains(field.id))
                field.at.refuse(field.name
                    + " stands in no form, so each save would blank it; add it to a row, or mark it {hidden: "
                      "yes} or "
                      "{keep: yes}");
    }

    void read_panels()
    {
        for_each_source("panels", [&](const Node& source, const std::string& file) {
            const std::string code = code_text(source["panel"].code());
            if ("panels/" + code + ".yaml" != file)
                source.refuse("this file must be called " + code + ".yaml");
            // Panels come in two kinds. One with options goes through add_panel, which can also
            // give it a menu line; both kinds end up with a window and with a header under their
            // code.
            if (has_options(source))
                return add_panel(read_panel_options(source, option_ids));
            windows.push_back(read_panel(source, procedures));
            dictionary.add_help(window_fields(source));
            panel_headers[code] = window_header(source);
        });
    }

    void add_panel(PanelOptions panel)
    {
        dictionary.add(panel);
        windows.push_back(options_window(panel, option_ids.form(), procedures, panel_words));
        panel_headers[code_text(panel.code)] = options_header(panel);
        if (const Node menu = panel.at.find("menu")) {
            menu.allow({"in", "order"});
            menu_lines.push_back(read_menu_line(menu, panel.code, panel.name));
        }
        // Moved last, since the lines above still read it.
        panels.push_back(std::move(panel));
    }

    // Of two that have one number, only a person knows which was there before; that one must keep it.
    void refuse_number(const Node& at, const std::string& what, int number, const Node& other, int free)
    {
        // The refusal is caught here, inside the caller's loop, so the loop goes on and each
        // number given twice gets its own line.
        attempt([&] {
            at.refuse("the " + what + " " + std::to_string(number) + " stands at " + other.place()
                + " too; in the newer of the two write " + std::to_string(free) + ", which is free");
        });
    }

    void check_numbers()
    {
        std::map<int, Node> taken;
        // The highest number, as the archives are sorted. Each clash is offered the next one above
        // it, so no proposal is made twice: of 3, 5, 5, 9, 9 the second 5 is offered 10 and the
        // second 9 is offered 11.
        int last = archives.empty() ? 0 : archives.back().number;
        for (const Archive& archive : archives)
            if (const auto [other, fresh] = taken.emplace(archive.number, archive.at); !fresh)
                refuse_number(archive.at, "record's number", archive.number, other->second, ++last);
    }

    // Gathers the codes of all archives first, so that a field may name an archive that stands
    // later in the list. The whole check runs under one attempt and thus ends at its first
    // refusal. The pointers hold because the list doesn't change meanwhile.
    void check_archives() const
    {
        std::map<Code, const Archive*> codes;
        std::map<std::string, const Archive*> last_letters;
        for (const Archive& archive : archives) {
            if (const auto [other, fresh] = codes.emplace(archive.code, &archive); !fresh)
                archive.at.refuse(code_text(archive.code) + " is described at " + other->second->at.place()
                    + " too; remove one");
            // Of a code such as 'TBCF' this leaves CF. `Archive::related` puts other letters
            // before it, so two archives with the same ending would get the same codes.
            const std::string letters = code_text(archive.code).substr(2);
            if (const auto [other, fresh] = last_letters.emplace(letters, &archive); !fresh)
                archive.at.refuse("the keys and texts of an archive go by its last two letters, and "
                    + code_text(other->second->code) + " has " + letters + " too; choose others");
        }
        for (const PanelOptions& panel : panels) {
            for (const Field& field : panel.fields())
                if (field.type.archive)
                    check_lookup(field, codes);
            for (const Code archive : panel.conditions)
                looked_up(panel.at["conditions"], archive, codes);
            for (const PanelOptions::Writes& writes : panel.writes)
                looked_up(writes.at, writes.archive, codes);
        }
        for (const Archive& archive : archives) {
            for (const FormSource& form : archive.forms)
                for (const Field& field : form_fields(form))
                    if (field.type.archive)
                        check_lookup(field, codes);
            for (const Reference& reference : archive.references) {
                // The whole code must lie within the record: with 6 characters and a record of 100
                // bytes, byte 94 is the last that will do, as 94 + 6 = 100. A length of 0 means
                // that the archive has no key that could hold a code.
                const int length = code_length(looked_up(reference.at, reference.archive, codes));
                if (length == 0 || reference.place + length > archive.length)
                    reference.at.refuse("no code of " + code_text(reference.archive) + " can stand at byte "
                        + std::to_string(reference.place) + " of this record");
            }
        }
    }

    static const Archive& looked_up(const Node& at, Code archive, const std::map<Code, const Archive*>& codes)
    {
        const auto known = codes.find(archive);
        if (known == codes.end())
            at.refuse("there is no archive " + code_text(archive) + "; see data/archives");
        // Reached only for a known archive, as refuse leaves by an exception. The reference is to
        // the archive in the list, not to a copy.
        return *known->second;
    }

    // Cards that are numbered have their codes in the second key.
    static int code_length(const Archive& archive)
    {
        // Keys without parts and keys that begin with a number are passed over: a first key of
        // kind n and a second of kind c with length 6 give 6. If no key is left, the answer is 0.
        for (const Key& key : archive.keys)
            if (!key.parts.empty() && key.parts[0].kind != 'n')
                return key.parts[0].length;
        return 0;
    }

    // A code is found by the first key, and chosen from a list that the second one sorts by description.
    static void check_lookup(const Field& field, const std::map<Code, const Archive*>& codes)
    {
        const std::string name = code_text(field.type.archive);
        const Archive& known = looked_up(field.at, field.type.archive, codes);
        for (const Code other : field.type.others)
            looked_up(field.at, other, codes);
        const int length = code_length(known);
        // A field of kind integer isn't measured against the code; any other must have exactly its
        // length.
        if (field.type.kind != Kind::integer && field.type.length != length)
            field.at.refuse("the codes of " + name + " have " + std::to_string(length)
                + " characters; write code " + std::to_string(length) + " " + name);
        if (known.is_table() && (known.keys.size() < 2 || known.keys[1].parts.empty()))
            field.at.refuse(name + " can't be looked up: its second key must be its description");
    }

    void build_windows()
    {
        // Menus, shared lists and each archive's windows have attempts of their own, so one that
        // refuses doesn't hide what is wrong with the others. The archives' lines must join those
        // of commands and panels before read_menus, which gets them all at once.
        attempt([&] {
            if (!menus)
                throw Refusal {"data/common: no file has the heading 'menus:'"};
            std::ranges::move(archive_lines(archives), std::back_inserter(menu_lines));
            built_menus = read_menus(menus, menu_lines);
        });
        attempt([&] {
            if (!words.card)
                throw Refusal {"data/common: no file has the heading 'windows:'"};
            windows.push_back(shared_list(words));
            windows.push_back(shared_table_list(words));
        });
        for (const Archive& archive : archives)
            if (archive.has_card())
                attempt([&] {
                    // A number of 0 means that the archive has a card but no list window.
                    if (archive.list_window)
                        windows.push_back(list_window(archive, procedures));
                    windows.push_back(archive.has_pages() ? pages_window(archive, words, procedures)
                                                          : card_window(archive, words, procedures));
                });
        attempt([&] { check_windows(); });
        // Without a refusal the menus have been read too, and give_letters needs the first of
        // them.
        if (refusals.empty())
            attempt([&] { give_letters(); });
    }

    void give_letters()
    {
        const AccessLetters access(letters, built_menus.front().menu.items);
        for (BuiltWindow& window : windows)
            access.give(window);
    }

    // Numbers are given once, and what a form names exists.
    void check_windows()
    {
        // Keyed by kind and number, so a window 5 and a form 5 don't clash.
        std::map<std::pair<std::string, int>, Node> taken;
        // Clashes wait here until all numbers are known, because only then can a free one be
        // named.
        std::vector<std::tuple<std::string, int, Node, Node>> twice;
        const auto take = [&](const std::string& what, int number, const Node& at) {
            if (const auto [other, fresh] = taken.emplace(std::pair(what, number), at); !fresh)
                twice.emplace_back(what, number, at, other->second);
        };
        for (const forms::Member& member : members)
            take("member", member.number, members_at);
        for (const BuiltWindow& window : windows) {
            take("window", window.number, window.at);
            for (const auto& [number, form] : window.forms) {
                take("form", number, window.at);
                for (const forms::FormField& field : form.fields)
                    if (field.list && !dictionary.has_list(field.list))
                        window.at.refuse("'" + field.label + "' offers the list " + code_text(field.list)
                            + ", which isn't there; add it to data/common/lists.yaml");
            }
            for (const forms::Member& member : window.members)
                take("member", member.number, window.at);
        }
        for (const auto& [what, number, at, other] : twice) {
            // Looks upward for the first number not yet given and takes it at once, so the next
            // clash can't be offered the same. With forms 4, 4, 4 and 5 the second 4 is offered 6
            // and the third 7.
            int free = number + 1;
            while (!taken.emplace(std::pair(what, free), at).second)
                ++free;
            refuse_number(at, what, number, other, free);
        }
    }

    void write() const
    {
        fs::create_directories(folders.shared);
        StoreWriter resources(folders.shared + "/norvo.res", id("NORV"), id("RSRC"));
        StoreWriter texts(folders.shared + "/NorvoDic.vdic", id("NORV"), id("VDIC"));
        dictionary.write(texts, archives);  // names the line of a text that can't be stored
        page_layouts.store(texts);
        write_resources(resources);
        // Both stores are filled by now. A refusal over a record too large for its room comes
        // before this line and ends write() with neither published.
        resources.publish();
        texts.publish();
        write_code();
        page_layouts.write_headers(folders.generated + "/layouts");
        for (const Archive& archive : archives)
            write_help(archive.code, archive.name, archive.at.find("help"), archive.fields);
        for (const PanelOptions& panel : panels)
            write_help(panel.code, panel.name, panel.at.find("help"), panel.fields());
        for (const Node& source : common)
            if (const Node section = source.find("commands"))
                for (const auto& [name, place] : section.pairs())
                    write_help(name.code(), place["title"].text(), place.find("help"), {});
    }

    void write_help(
        Code code, const std::string& title, const Node& help, std::span<const Field> fields) const
    {
        if (!help)
            return;
        const std::string folder = folders.shared + "/Help/" + code_text(code);
        fs::create_directories(folder);
        write_if_changed(folder + '/' + code_text(code) + ".html", help_page(title, help, fields));
    }

    // What doesn't fit into its stored room, or into the program's characters, is the source's fault.
    template <class Record>
    static void add(StoreWriter& store, Code type, int number, const Record& record, const Node& at)
    {
        std::vector<std::byte> bytes;
        // `attempt` catches nothing but a Refusal, so the exception from storing is turned into
        // one here, with the place in the source. The code bad_argument stands for a character
        // that can't be converted, any other for a lack of room.
        try {
            bytes = forms::stored(record);
        } catch (const LeaveException& fault) {
            at.refuse(code_text(type) + " " + std::to_string(number)
                + (fault.code == bad_argument
                        ? " has a character that the program's set lacks; write it another way"
                        : " has a text or a number too large for its room; shorten it"));
        }
        store.add(type, number, bytes);
    }

    void write_resources(StoreWriter& store) const
    {
        // A copy, as the method is const and the windows' own members join it.
        std::vector<forms::Member> all = members;
        for (const BuiltWindow& window : windows) {
            // What is empty is left out: shared_list has objects but no place and gets a WMDE
            // without a WCDA, while list_window has a place but no objects and gets a WCDA that
            // names the shared descriptor.
            if (!window.data.place.empty())
                add(store, id("WCDA"), window.number, window.data, window.at);
            if (!window.descriptor.objects.empty())
                add(store, id("WMDE"), window.number, window.descriptor, window.at);
            for (const auto& [number, form] : window.forms)
                add(store, id("FORM"), number, form, window.at);
            for (const auto& [number, list] : window.commands)
                add(store, id("WMCL"), number, list, window.at);
            for (const auto& [number, menu] : window.menus)
                add(store, id("MENU"), number, menu, window.at);
            all.insert(all.end(), window.members.begin(), window.members.end());
        }
        for (const BuiltMenu& menu : built_menus)
            add(store, id("MENU"), menu.number, menu.menu, menus);
        // All members go into one resource in the order of their numbers, which check_windows has
        // found to be distinct.
        std::ranges::sort(all, {}, &forms::Member::number);
        store.add(id("MEMB"), 1, forms::stored(all));
    }

    void write_code() const
    {
        const std::string records = folders.generated + "/records";
        fs::create_directories(records);
        // Layouts get a header like the stored records, but the two database sources below are
        // made without them.
        for (const auto* all : {&archives, &layouts})
            for (const Archive& archive : *all)
                write_if_changed(records + "/" + code_text(archive.code) + ".h", fields_header(archive));
        fs::create_directories(folders.generated + "/common");
        for (const Node& source : common)
            write_if_changed(
                folders.generated + "/common/" + source.file_stem() + ".h", names_header(source));
        fs::create_directories(folders.generated + "/panels");
        for (const auto& [code, header] : panel_headers)
            write_if_changed(folders.generated + "/panels/" + code + ".h", header);
        write_if_changed(records + "/archives.cpp", database_source(archives, panels));
        write_if_changed(records + "/definitions.cpp", definitions_source(archives));
    }

    Folders folders;
    std::vector<Node> common;
    std::vector<Archive> archives;
    std::vector<Archive> layouts;  // that the database doesn't store
    std::vector<BuiltWindow> windows;
    std::vector<PanelOptions> panels;
    std::map<std::string, std::string> panel_headers;
    OptionIds option_ids;
    Node panel_words;
    Node letters;
    std::vector<MenuLine> menu_lines;
    std::vector<BuiltMenu> built_menus;
    std::vector<forms::Member> members;  // that no window brings along
    Node members_at;
    Procedures procedures;
    Dictionary dictionary;
    Layouts page_layouts;
    SharedWords words;
    Node menus;
    // Also the sign of success: run() goes on to build and write only while it is empty.
    std::vector<std::string> refusals;
};

}

// Each call makes a new Build, so nothing is carried over from an earlier one. An empty result
// means that nothing was refused.
std::vector<std::string> build(const Folders& folders)
{
    return Build(folders).run();
}

}
