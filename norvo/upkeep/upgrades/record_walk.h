// Goes through whole archives, in all companies, and changes their records as they are stored: what upgrades
// and repairs do. Nothing is posted, and the archive's journal says nothing of it.
//
//     RecordWalk walk("Aggiornamento Dati...");
//     walk.in_each_company([&] {
//         walk.change<DBCF::Stored>("Clienti-Fornitori", [](auto& customer) { customer.set(...); });
//     });
//     const Result stored = walk.commit();
//
// It is one transaction, through a session of the program's own: all of it is stored, or nothing. What others
// write waits meanwhile, and nobody is asked anything; a record that can't be read or written is left as it
// is, and told afterwards.
#pragma once

#include "database/program_session.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/prints/job.h"
#include "norvo/upkeep/journal_pause.h"

#include <concepts>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>

namespace norvo {

class RecordWalk {
public:
    explicit RecordWalk(std::string_view title);

    void in_each_company(const std::function<void()>& work);
    void in_company(int company, const std::function<void()>& work);  // from 1
    int company() const { return current; }

    // Whether this company's pass is the one to change the archive: what companies share is changed once.
    bool is_due(Code archive);
    bool is_separate(Code archive) const;  // this company has it for itself

    // `change` may answer false: then the record isn't written.
    template <class Of> void change(std::string_view what, const auto& change_record)
    {
        change(Of::code, what, [&](std::span<std::byte> bytes) {
            RecordRef<Of> record(bytes);
            if constexpr (std::same_as<decltype(change_record(record)), void>)
                return change_record(record), true;
            else
                return static_cast<bool>(change_record(record));
        });
    }
    void change(Code archive, std::string_view what, const std::function<bool(std::span<std::byte>)>& change);
    // The same whether or not it is due, without a word about it. `refused` hears of a record that can't be
    // written, in place of the person.
    void change_all(Code archive, const std::function<bool(std::span<std::byte>)>& change,
        const std::function<void(Result)>& refused = {});
    void say(std::string_view what, int total);
    void step() { window.step(); }

    void note(Code archive, Result failure);  // the first of each archive is told
    void need(Result step);                   // without it nothing is stored

    Result commit();  // what couldn't be done for single records is told here

private:
    const std::string title;
    PleaseWait window;
    std::optional<ProgramSession> session;
    std::optional<JournalPause> silence;
    std::optional<Transaction> transaction;
    int current = 1;
    std::int32_t separated = 0;  // archives that this company has for itself
    std::set<Code> shared_ones_done;
    std::map<Code, Result> failures;
    Result result;
};

}
