// The step that tries every line of a menu, so that a new archive or panel is tried without being named.
#include "tests/drive/shown.h"
#include "tests/drive/story.h"

#include <algorithm>

namespace drive {

using platform::MenuItem;
using platform::Shown;

// Each has a story of its own: it wants a file, a password, a partner or a second year first, or does its
// work without a window.
static constexpr std::string_view apart[] = {"Apri archivio…", "Apri una stampa salvata…", "Chiudi archivio",
    "Chiudi tutte le finestre", "Azienda e magazzino…", "Cambia esercizio", "Ordini EDI da un file…",
    "Aggiornamenti del fornitore", "Invia le giacenze al partner", "Ricevi le giacenze del partner",
    "Interrompi Norvo…", "Memoria", "Monitor dell'archivio", "Scrivi lo stato dell'archivio",
    "Scrivi le ultime operazioni", "Esplodi e implodi un archivio…", "Espandi una copia di sicurezza…",
    "Errori interni", "Utenti", "Giornale delle operazioni", "Copia di sicurezza", "Configurazione guidata…",
    "Attiva parole chiave", "Cambia parola chiave…", "Esporta tutti gli archivi…", "Esporta…", "Importa…",
    "Metti da parte i dati dell'azienda", "Riprendi i dati dell'azienda…", "Consumabili della banca (XML)…",
    "Consumabili della banca (testo)…", "Stampanti della banca…", "Reintegri della banca…",
    "Postazioni della banca…", "Stampanti del produttore…", "Contratto generico…", "Contratto pubblico 2009…",
    "Stampanti del mercato elettronico…", "Spedizione da un file…", "Consegne del distributore…",
    "Le stesse da un file con tabulazioni…", "Consegne di ordini clienti…",
    "Consegne di ordini clienti con tabulazioni…", "Metti le tabulazioni in un file di consegne…",
    "Consegne e arrivi dell'operatore logistico…"};

static void collect(const MenuItem& item, const std::string& above, std::vector<std::string>& paths)
{
    std::string path = above + item.title;
    std::erase(path, '&');
    if (item.items.empty() && !item.title.empty())
        paths.push_back(path);
    for (const MenuItem& below : item.items)
        collect(below, path + " > ", paths);
}

static bool offers(const ShownWindow& window, const std::string& button)
{
    return std::ranges::any_of(window.things, [&](const Shown& thing) {
        return thing.kind == Shown::Kind::button && thing.label == button && thing.enabled;
    });
}

static std::string default_button(const ShownWindow& window)
{
    const auto found = std::ranges::find_if(
        window.things, [](const Shown& thing) { return thing.is_default && thing.enabled; });
    return found == window.things.end() ? "" : found->label;
}

// With the answers that it proposes, and Return to all that it asks. A print must give a page or say why not;
// a job may also ask for what only a person can know, at its field.
static void run_panel(Story& story, const std::string& path)
{
    const Look at_panel = story.running().look();
    const std::size_t with_panel = at_panel.windows.size();
    const bool is_job = path.find("Elaborazioni") != std::string::npos;
    bool has_answered = false;
    for (int answers = 0; answers < 8; ++answers) {
        story.keys("Return");
        const Look look = story.running().look();
        if (!look.windows.empty() && offers(front(look), "Salva PDF"))  // its panel may have closed
            return;
        const bool has_outcome = look.windows.size() == with_panel && !look.windows.empty()
            && front(look).title != front(at_panel).title;  // in the place of a job's own window
        if (look.windows.size() <= with_panel && !has_outcome) {
            const bool asks
                = !look.windows.empty() && std::ranges::any_of(front(look).things, &Shown::refused);
            if (asks ? is_job : has_answered)
                return;
            throw StepFailed {
                asks ? "it refuses its own answers: " + all_text(front(look)) : "it ends without a word"};
        }
        story.expect_text("non disponibile", false);
        story.expect_text("rrore", false);
        const std::string next = default_button(front(look));
        if (next.empty())  // a window to work in
            return;
        has_answered = next != "Avvia";
    }
    throw StepFailed {"it asks without end"};
}

void Story::try_line(const std::string& path)
{
    const std::size_t before = running().look().windows.size();
    choose(path);
    const Look look = session->look();
    if (look.windows.size() <= before)
        throw StepFailed {"nothing opens"};
    expect_text("non disponibile", false);
    keys("F1");
    if (const std::string page = session->last_opened();
        !page.ends_with(".html") || page.ends_with("CheCosa.html"))
        throw StepFailed {"F1 says nothing about it"};
    const std::string verb = default_button(front(look));
    if (offers(front(look), "Nuovo"))
        press("Nuovo");
    else if (!verb.empty() && verb != "Salva" && verb != "OK")
        run_panel(*this, path);
    for (int tries = 0; session->look().windows.size() > before; ++tries) {
        if (tries == 10)
            throw StepFailed {"its windows don't close"};
        keys(tries % 2 ? "Ctrl+W" : "Escape");
    }
}

// "Contabilità", or "Contabilità but Prima nota, Partitari". A menu that the bar lacks has no lines.
void Story::walk(const std::string& words)
{
    const std::size_t but = std::min(words.find(" but "), words.size());
    const std::string menu = words.substr(0, but) + " > ";
    std::vector<std::string> paths;
    for (const MenuItem& top : running().look().menus)
        collect(top, "", paths);
    for (const std::string& path : paths) {
        const std::string title = path.substr(path.rfind(" > ") + 3);
        if (!path.starts_with(menu) || std::ranges::count(apart, title)
            || (words + ',').find(' ' + title + ',', but) != std::string::npos)
            continue;
        try {
            try_line(path);
        } catch (const StepFailed& failure) {
            throw StepFailed {path + ": " + failure.why};
        }
    }
}

}
