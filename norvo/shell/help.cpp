/*
 * Turns a help request into a page or an outside address and hands it to the platform. For help on
 * this window it looks up which archive owns the front window and falls back to a general page.
 * Requests that cannot be opened end in an alert naming the page or address.
 */
#include "norvo/shell/help.h"

#include "kt4/windows/window.h"
#include "norvo/cards/help.h"
#include "norvo/session/paths.h"
#include "norvo/session/session.h"

#include <filesystem>

namespace norvo {

static std::string page(const std::string& name)
{
    return resource_file("Help/" + name + ".html");
}

// Archives and panels have their page in a folder of their own, beside its pictures.
static std::string page_of_front_window()
{
    Code subject = checosa_help_id;
    const Window* front = TopDocument();
    // Both an archive's list and its card lead to the same page. Without a front window nothing
    // matches and the general subject stays.
    for (const ArchiveDef& archive : archive_definitions())
        for (const int member : {archive.list_member, archive.card_member})
            if (front && MBMemberPtr(member)->window == front)
                subject = archive.code;
    // Folder and page share the code: DBMV gives Help/DBMV/DBMV.html.
    const std::string own = page(code_text(subject) + '/' + code_text(subject));
    return subject && std::filesystem::exists(own) ? own : page("CheCosa");
}

static void open_outside(const std::string& scheme, Code address, Code advice)
{
    if (!platform::open_address(scheme + MGetString(address)))
        GenericAlert(MGetString(advice, {MGetString(address)}), 1, id("fmbt"));
}

void open_onlinehelp(Help wanted)
{
    if (wanted == Help::web_site)
        return open_outside("", id("SITE"), id("SITN"));
    if (wanted == Help::support)
        return open_outside("mailto:", id("SUPP"), id("SUPN"));
    const std::string wanted_page = wanted == Help::how_to ? page("Come") : page_of_front_window();
    if (std::filesystem::exists(wanted_page) && platform::open_document(wanted_page))
        return;
    GenericAlert("Impossibile accedere a: <" + wanted_page + ">\n\n" + MGetString(id("HLNO")), 1, id("fmbt"));
}

}
