/*
 * Hashes passwords and decides whether a log-in is right, slowing down addresses that fail often.
 * A claim with an address first gets its turn from the shared table of attempts, waits for it, and
 * only then is checked against the hash. A right one takes its attempt back out of the table; a
 * wrong one stays counted. Claims without an address skip the table and the waits.
 */
#include "database/password_check.h"

#include "database/client.h"
#include "database/network/codes.h"

#include <sodium.h>

#include <algorithm>
#include <chrono>
#include <map>
#include <mutex>
#include <optional>
#include <thread>

namespace database {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

static void prepare_sodium()
{
    // A negative result alone is a failure; a repeated call gives 1, so each function here may
    // prepare for itself.
    if (sodium_init() < 0)
        Kt2ExcLeave(general_error(-9), 0);
}

void fill_at_random(std::span<std::byte> bytes)
{
    prepare_sodium();
    randombytes_buf(bytes.data(), bytes.size());
}

std::string hash_of(std::string_view password)
{
    prepare_sodium();
    char hash[crypto_pwhash_STRBYTES];
    // The salt is random and stored in the text, so the same password gives another hash each
    // time: compare by verifying, not by equality.
    if (crypto_pwhash_str(hash, password.data(), password.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE,
            crypto_pwhash_MEMLIMIT_INTERACTIVE)
        != 0)
        Kt2ExcLeave(out_of_memory, 0);
    return hash;
}

static bool is_right(const Claim& claim)
{
    if (claim.user != 0 && claim.hash.empty() && claim.password.empty() && claim.is_at_desk)
        return true;
    static std::mutex one_at_a_time;  // each takes 64 MB
    const std::lock_guard guard(one_at_a_time);
    // Nothing to compare with, but the work is done all the same and its result dropped, so that
    // the time doesn't tell whether the name exists.
    if (claim.hash.empty()) {
        hash_of(claim.password);
        return false;
    }
    prepare_sodium();
    return crypto_pwhash_str_verify(claim.hash.c_str(), claim.password.data(), claim.password.size()) == 0;
}

namespace {

// Every attempt of an address counts as wrong until it is proved right, so that many at once gain nothing.
class Attempts {
public:
    // When this one may be checked; none when that is too far off.
    std::optional<Clock::time_point> begin(std::uint32_t address)
    {
        const std::lock_guard guard(lock);
        const auto now = Clock::now();
        std::erase_if(by_address, [&](const auto& one) { return now - one.second.next > forgotten_after; });
        Guesses& guesses = by_address[address];
        const auto turn = std::max(now, guesses.next);
        // Whoever is turned away here is not counted, and his next turn stays where it was.
        if (turn - now > longest_wait)
            return {};
        guesses.next = turn + pause_after(++guesses.wrong);
        return turn;
    }

    void was_right(std::uint32_t address)
    {
        const std::lock_guard guard(lock);
        Guesses& guesses = by_address[address];
        // Takes back one attempt and its pause, not the earlier wrong ones: from 8 the count goes
        // to 7, and 250 ms are taken off.
        guesses.next -= pause_after(guesses.wrong--);
    }

private:
    static constexpr int free_attempts = 8;
    static constexpr auto longest_wait = 2s;
    static constexpr auto forgotten_after = 10min;

    static Clock::duration pause_after(int wrong)
    {
        // Up to the 7th there is no pause; the 8th brings 250 ms, the 9th 500 ms, and from the
        // 15th on it stays at 32 s.
        return wrong < free_attempts ? 0ms : 250ms * (1 << std::min(wrong - free_attempts, 7));
    }

    struct Guesses {
        int wrong = 0;
        Clock::time_point next;
    };
    std::mutex lock;
    std::map<std::uint32_t, Guesses> by_address;
};

}

// Who is refused at once asks again at once, and each question costs the server a hash.
static std::int32_t refuse(const Claim& claim, std::int32_t why)
{
    if (claim.address != 0)
        std::this_thread::sleep_for(500ms);
    return why;
}

std::int32_t prove(const Claim& claim)
{
    static Attempts attempts;
    if (claim.address != 0) {
        const auto turn = attempts.begin(claim.address);
        if (!turn)
            return refuse(claim, code::too_many_attempts);
        // Waits outside the table's lock, so other addresses go on meanwhile.
        std::this_thread::sleep_until(*turn);
    }
    if (!is_right(claim))
        return refuse(claim, code::wrong_password);
    if (claim.address != 0)
        attempts.was_right(claim.address);
    return claim.user;
}

}
