/*
 * Looks for cards of an archive and shows what it finds. open_find sends tables to the lookup
 * window; for others it leaves the archive in find_archive, from which FindWProc builds the panel
 * when the window's layout opens. A search goes by the panel or, if there are any, by the
 * conditions, and show_found then opens a single card or puts several into the archive's shared
 * list. Panel and conditions are static, so they serve one window at a time.
 */
#include "norvo/cards/find.h"

#include "kt4/windows/object_calls.h"
#include "norvo/cards/card.h"
#include "norvo/cards/conditions_window.h"
#include "norvo/cards/dialog.h"
#include "norvo/cards/form_services.h"
#include "norvo/cards/list_window.h"
#include "norvo/cards/lookup_window.h"
#include "norvo/cards/opening.h"
#include "norvo/cards/procedures.h"
#include "norvo/cards/search_panel.h"
#include "norvo/session/connection.h"

#include <optional>

namespace norvo {

static constexpr int find_member = 126;
static constexpr int find_window = 22500;
static constexpr Code buttons_object = id("buts");

static const archinfo* find_archive = nullptr;  // of the window that opens next
static std::optional<SearchPanel> panel;
static Conditions conditions;  // while there are any, they alone count

void open_find(const archinfo& archive)
{
    if (archive.is_table()) {
        open_lookup({{archive.code}});
        return;
    }
    find_archive = &archive;
    open_dialog(find_member, find_window);
}

static void show_found(const archinfo& archive, int key, std::vector<RecordSpec> found, std::string how)
{
    if (found.size() == 1) {
        // The key and the hit are copied in, as this runs later and the panel is reset when the
        // window closes.
        when_idle([&archive, key, hit = found[0]] { open_form_from_recspec(archive, key, hit); });
        return;
    }
    when_idle([&archive, key, found = std::move(found), how = std::move(how)] {
        open_list_window(archive);  // one that was closed begins with all records
        const auto list = shared_list(archive);
        list->view.sort_by(key);
        list->view.select(found, how);
        // The old row number belonged to the rows shown before.
        list->row = 1;
        show_list(archive);
    });
}

static void find(WMRecord* record)
{
    const bool by_conditions = conditions.any();
    std::vector<RecordSpec> found;
    const std::int32_t unanswered = ask_server([&] {
        found = by_conditions ? find_records(panel->archive.code, conditions.search_desc()) : panel->find();
        return 0;
    });
    // The window stays open, so that the search can be changed. A failure to get an answer is told
    // in place of an empty result.
    if (found.empty()) {
        WMSetText(record, id("NONE"),
            unanswered          ? search_failed(unanswered)
                : by_conditions ? MGetString(id("PNNO"))
                                : panel->nothing_found());
        return;
    }
    show_found(panel->archive, by_conditions ? 1 : panel->key(), std::move(found),
        by_conditions ? MGetString(id("PNCO")) : panel->in_words());
    set_close_request(record, 1);
}

static void ask_conditions(WMRecord* record)
{
    new_open_otag(conditions);
    WMSetText(record, id("NONE"), conditions.any() ? MGetString(id("PNAC")) : "");
    // With conditions these two are switched off; once none is left they can be used again, and
    // the caret returns to FM01.
    for (const Code object : {id("KEYL"), id("MODO")})
        WMEnable(record, object, !conditions.any());
    WM_Focus(nullptr, record, conditions.any() ? buttons_object : id("FM01"));
}

std::int32_t FindWProc(
    Window* window, WMRecord* record, Code object, WMMessage message, std::intptr_t, std::intptr_t data)
{
    // This comes before the test for a panel, since it is what makes one.
    if (message == WMMessage::open_layout && find_archive) {
        panel.emplace(*find_archive, list_logic(find_archive->code), window, record);
        panel->install();
        // Conditions of an earlier search don't carry over.
        conditions = Conditions({find_archive->code});
        window->set_title("Trova – " + std::string(find_archive->definition->name));
        return 0;
    }
    if (!panel)
        return 0;
    switch (message) {
    case WMMessage::set:
        if (object == 0)
            panel->opened();
        return 0;
    case WMMessage::closed:
        panel.reset();
        return 0;
    case WMMessage::action:
        if (object == buttons_object && data == 1)
            find(record);
        else if (object == buttons_object && data == 3)
            ask_conditions(record);
        else if (object == buttons_object)
            set_close_request(record, -1);
        else
            panel->used(object, static_cast<int>(data));
        return 1;
    default:
        return 0;
    }
}

}
