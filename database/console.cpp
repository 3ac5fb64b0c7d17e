// What support staff can ask a running server: a few words that only read.
#include "database/calls.h"
#include "database/users.h"

#include <algorithm>
#include <filesystem>

namespace database {

namespace {

using Lines = std::vector<std::string>;

// Each session gives one line and a last one counts those whose connection is broken: three
// clients make four lines, and the answer is never empty.
Lines clients(Call& call)
{
    Lines lines;
    for (const auto& [number, session] : call.engine.sessions)
        lines.push_back("client " + std::to_string(number) + ": utente " + std::to_string(session.user)
            + ", azienda " + std::to_string(session.company) + ", richieste "
            + std::to_string(session.requests) + ", schede in uso "
            + std::to_string(call.engine.locks.count(number)));
    lines.push_back("con il collegamento interrotto: " + std::to_string(call.engine.away.size()));
    return lines;
}

Lines file(Call& call)
{
    std::error_code unreadable;
    // Without the error code file_size would throw; so an archive that can't be measured shows "?"
    // and the other two lines still come. In the last of them client 0 means that no transaction
    // is open.
    const auto bytes = std::filesystem::file_size(call.engine.path, unreadable);
    return {"byte: " + (unreadable ? "?" : std::to_string(bytes)),
        std::string("parole chiave: ") + (passwords_are_on(call.file) ? "attive" : "non attive"),
        "transazione aperta dal client: " + std::to_string(call.engine.writer)};
}

Lines help(Call&)
{
    return {"clients: chi lavora", "file: lo stato dell'archivio"};
}

// The list that help gives is written by hand: a word added here has to be added there too.
constexpr struct Word {
    std::string_view text;
    Lines (*answer)(Call&);
} words[] = {{"clients", clients}, {"file", file}, {"help", help}};

}

// Each line of the answer ends with a zero byte.
std::int32_t console(Call& call)
{
    const auto* word = std::ranges::find(words, call.text(), &Word::text);
    if (word == std::end(words))
        return not_found;
    const Lines lines = word->answer(call);
    // The length includes the zero at the end of c_str(): "byte: 10" goes out as 9 bytes.
    for (const std::string& line : lines)
        call.append(line.c_str(), line.size() + 1);
    return static_cast<std::int32_t>(lines.size());
}

}
