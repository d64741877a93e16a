/*
 * Answers requests and plain pages on top of the database, and does the regular upkeep. Serve runs
 * the work inside Answered, which turns exceptions into responses, and sends sign-ins, shared
 * reads and the list of all songs on ways of their own. The rest goes through ServeInSession,
 * where a single piece of work checks the session, looks for an answer given before, and then
 * operates on the tree or calls a function. Get serves pages without any session. Transactor,
 * accounts and caches live in Parts and are shared by all requests.
 */
#include "backend/core/backend_core.h"

#include <atomic>

#include "backend/core/accounts.h"
#include "backend/core/challenge_calendar.h"
#include "backend/core/codes.h"
#include "backend/core/file_store.h"
#include "backend/core/groups.h"
#include "backend/core/refusal.h"
#include "backend/core/rules.h"
#include "backend/core/seeds.h"
#include "backend/core/shared_data.h"
#include "backend/core/songs.h"
#include "backend/core/tree_reads.h"
#include "backend/core/tree_writes.h"

using namespace BackendParts;

namespace {
using enum EBackendOperation;

// An update of up to 4 records counts as short, one of 5 as long.
constexpr int64_t BetweenTrials = 10 * Ticks::Second, RecordsOfShortUpdate = 4;
// 8 << 20 is 8,388,608 bytes, and it is the limit for the values of all operations but Upload.
constexpr size_t LargestUpdate = 8 << 20, LongestWriteId = 64, LongestLoggedPath = 4096;
constexpr std::string_view AllSongs = "publishedSongs";
constexpr std::string_view TextPages[] = {"/headers", "/time", "/health"};  // that a client may also ask for by a call

// Relies on the order of the enum: whatever stands up to Add is taken for an operation on the
// tree. A new operation has to be placed accordingly.
bool IsOnTree(EBackendOperation operation) { return operation <= Add; }

Value ValueOf(const BackendRequest& request) {
    Require(request.operation == Upload || request.value.size() <= LargestUpdate, "the request is too large");
    auto value = Values::Parse(request.value);
    Require(value.has_value(), "the value is no JSON, or nested too deeply");
    return std::move(*value);
}

// A call counts as writing unless it is known to read only, so a new function gets a write
// transaction by default. An unknown name does, too, and is refused in CallFunction.
bool MayWrite(const BackendRequest& request) {
    return request.IsWrite() || (request.operation == Call && request.path != "topSongs");
}

// Other operations are judged by their path alone. An update is long if one of its children lies
// on a roomy path, or if it touches more than four different records: five children in five
// records are long, five children within one record are not.
bool MayTakeLong(const BackendRequest& request, const Path& path, const Value& value) {
    if (request.operation != Update) return IsOnTree(request.operation) && Tree::IsRoomy(path);
    std::set<Path> records;
    for (const auto& child : Values::Children(value)) {
        Path below = Paths::Split(child.key());
        below.insert(below.begin(), path.begin(), path.end());
        if (Tree::IsRoomy(below)) return true;
        // Cut down to the record, so that the set counts several fields of the same record once.
        below.resize(Tree::DepthOfRecord(below));
        records.insert(std::move(below));
    }
    return std::ssize(records) > RecordsOfShortUpdate;
}

// Keeps the answer to a write, in the database of the write itself, so that both are stored or neither. Empty for a request
// that nobody will repeat.
std::string RowOfAnswer(const BackendRequest& request, const std::string& session) {
    // The id is checked even where nothing will be stored. The session is part of the key, so that
    // two sessions that use the same id don't get each other's answers.
    if (request.id.empty()) return "";
    Require(request.id.size() <= LongestWriteId && IsValidBackendKey(request.id), "the id is not valid");
    if (!MayWrite(request)) return "";
    return SideRow::Key(request.database == EDatabase::Europe ? "E/#" : "#", SideRow::Answered, session, request.id);
}

// Month, day, year, hour, minute, second and millisecond without leading zeros: 14:07:09.012 on
// the 5th of March 2001 becomes "3-5-2001-14-7-9-12".
std::string TimeText(int64_t ticks) {
    const std::chrono::year_month_day date(Ticks::DayOf(ticks));
    std::string text = std::to_string(unsigned(date.month()));
    for (const int64_t number : {int64_t(unsigned(date.day())), int64_t(int(date.year())), ticks / Ticks::Hour % 24,
                                 ticks / Ticks::Minute % 60, ticks / Ticks::Second % 60, ticks / (Ticks::Second / 1000) % 1000}) {
        text += "-" + std::to_string(number);
    }
    return text;
}

// Never the path itself, which holds names and ids.
std::string_view RowForLog(const BackendRequest& request) {
    if (!IsOnTree(request.operation)) return "-";
    // Cut before it is split, so that a huge path doesn't cost much just for the log.
    const Path path = Paths::Split(request.path.substr(0, LongestLoggedPath));
    const auto finder = Rules::Finder::At(path);
    // The pattern of the rule for this path, or else that of the first rule below it, so that
    // reads above a record can be told apart as well.
    if (finder.rule) return finder.rule->pattern.Text();
    return finder.deeper.empty() || path.empty() ? "-" : finder.deeper.front()->pattern.Text();
}

// For callers that know nothing of a Refusal.
template <class Work>
auto AsCommand(const Work& work) {
    // Translates refusals alone; other exceptions pass through unchanged.
    try {
        return work();
    } catch (const Refusal& refusal) {
        throw std::runtime_error(std::string(refusal.error));
    }
}
}  // namespace

// The order of the members matters: accounts and songs take the transactor when they are built,
// and Accounts already writes to the database then.
struct BackendCore::Parts {
    Transactor transactor;
    Accounts accounts{transactor};
    CommonSongs songs{transactor};
    SharedData shared;
    // Set by Answered and not reset in here, so one damaged read is remembered until the process
    // ends. Atomic, because requests on several threads may set and read it.
    std::atomic<bool> isDamaged = false;

    // Guards trouble and nextTrial.
    std::mutex healthMutex;
    std::string trouble;
    int64_t nextTrial = 0;

    explicit Parts(BackendSettings settings) : transactor(std::move(settings)) {}

    void Log(const std::string& line) const {
        if (transactor.Settings().log) transactor.Settings().log(line);
    }

    // Whether anything can be stored is tried, but not for everybody who asks.
    std::string Trouble() {
        std::unique_lock lock(healthMutex);
        const int64_t now = transactor.Settings().now();
        // Within ten seconds of a trial the last result is given. The second comparison is for a
        // clock that was set back: with nextTrial at 110 seconds, a time of 100 takes the old
        // result, but 50 is not above 90 and leads to a new trial instead of a long wait.
        if (now < nextTrial && now > nextTrial - 2 * BetweenTrials) return trouble;
        // Moved on before the lock is released, so that those who ask during the trial get the
        // previous result and don't start trials of their own.
        nextTrial = now + BetweenTrials;
        lock.unlock();
        const BackendResponse trial = Answered([&] {
            transactor.Write([&](Visit& visit) {
                // One row in each of the two databases, short-lived so that nothing piles up.
                for (const char* row : {"trial", "E/#/trial"}) visit.rows.Put(row, Value(now), BetweenTrials);
            });
            return std::string();
        });
        lock.lock();
        return trouble = trial.outcome == Outcome::Done ? "" : "nothing can be stored";
    }

    // Every response has its time set at the end, also after a failure. Of an unexpected exception
    // the client learns no details, and of a storage error just that the backend is busy; the
    // latter's text goes to the log.
    BackendResponse Answered(const std::function<std::string()>& work) {
        BackendResponse response;
        try {
            response = {Outcome::Done, work()};
        } catch (const Refusal& refusal) {
            response = {.outcome = refusal.outcome, .error = std::string(refusal.error)};
        } catch (const StorageError& error) {
            if (error.kind == StorageError::EKind::Damaged) isDamaged = true;
            Log(std::string("storage: ") + error.what());
            response.error = BackendError::Busy;
        } catch (const std::exception&) {
            response.error = "the backend has a fault";
        }
        response.ticks = transactor.Settings().now();
        return response;
    }

    // The token is checked before the value is parsed, so a forged one costs little. Whether the
    // session still exists is found out inside the transaction.
    std::string ServeInSession(const BackendRequest& request, const RequestOrigin& origin) {
        const std::string session = accounts.SessionOf(request);
        const Path path = IsOnTree(request.operation) ? TreeWrites::CheckedPath(request.path) : Path();
        const Value value = ValueOf(request);
        const std::string answered = RowOfAnswer(request, session);
        const bool writes = MayWrite(request);

        std::string answer;
        // May run twice for one request, first as a trial and then for good, so it has to set its
        // results anew and not add to them.
        const auto work = [&](Visit& visit) {
            visit.database = IsOnTree(request.operation) ? request.database : EDatabase::Default;
            visit.network = Codes::Hash(origin.networkAddress);
            // The rows to be held are asked for together and before any other work. The session is
            // among them where a call or a sign-out may change it; otherwise it is fetched without
            // being held, so that requests of one session don't wait for each other.
            std::vector<std::string> held;
            if (!answered.empty()) held.push_back(answered);
            if (!IsOnTree(request.operation) && writes) held.push_back(session);
            if (path.size() > 1 && Tree::IsRecord(PathView(path).first(2)))
                held.push_back(visit.Nodes().KeyOfRecord(PathView(path).first(2)));
            visit.rows.Fetch(std::move(held), {session});
            // Stands before CallerOf on purpose: a repeated sign-out gets its answer here,
            // although its session is gone by then.
            if (!answered.empty() && !visit.rows.Get(answered).is_null()) {
                answer = Values::Text(visit.rows.Get(answered));
                return;
            }

            visit.caller = Accounts::CallerOf(visit.rows, session);
            // After the caller was read, since there is nothing left to read afterwards. Operate
            // then has nothing to do for a sign-out and gives null.
            if (request.operation == SignOut) Accounts::EndSession(visit.rows, session);
            answer = Values::InOrder(request.operation == Call ? CallFunction(visit, request.path, value, session)
                                                               : Operate(visit, request, path, value));
            visit.SpendRoom();
            // Where nothing was changed no answer is kept, and a repetition simply runs again.
            if (!answered.empty() && visit.rows.HasChanges()) visit.rows.Put(answered, Value(answer), SideRow::AnswerLife);
        };
        if (!writes) {
            transactor.Read(work);
            return answer;
        }
        // On SQLite everybody waits for a write. So a long one is tried before, and ends there where it changes nothing.
        if (!::MayTakeLong(request, path, value) || transactor.WouldChange(work)) transactor.Write(work);
        return answer;
    }

    // Refuses a malformed path by an exception, as does ReadsAllSongs, so both must be called
    // where a Refusal is caught.
    static bool ReadsShared(const BackendRequest& request) {
        return request.operation == Read && request.database == EDatabase::Default &&
               Tree::IsShared(TreeWrites::CheckedPath(request.path));
    }

    std::shared_ptr<const SharedData::Copy> ReadShared(const BackendRequest& request) {
        const std::string session = accounts.SessionOf(request);
        const Path path = TreeWrites::CheckedPath(request.path);
        std::shared_ptr<const SharedData::Copy> copy;
        // The session is looked up for every request, even though the copy is the same for all.
        transactor.Read([&](Visit& visit) {
            visit.caller = Accounts::CallerOf(visit.rows, session);
            visit.caller.administratorName.clear();  // what is kept must be what a player may see
            copy = shared.Get(visit, path, [&] { return Values::InOrder(TreeReads::Read(visit, path)); });
        });
        return copy;
    }

    // The list can be asked for as a call or as a read of its path in the default database; both
    // get the same answer.
    static bool ReadsAllSongs(const BackendRequest& request) {
        if (request.operation == Call) return request.path == AllSongs;
        const bool isRead = request.operation == Read && request.database == EDatabase::Default;
        return isRead && TreeWrites::CheckedPath(request.path) == Path{std::string(AllSongs)};
    }

    PackedText ReadAllSongs(const BackendRequest& request) {
        const std::string session = accounts.SessionOf(request);
        transactor.Read([&](Visit& visit) { Accounts::CallerOf(visit.rows, session); });  // or a stranger could have them packed
        // Outside of a transaction of ours, as the songs have the transactor themselves. The
        // session is therefore read again below, since it may have ended in between.
        const auto common = songs.Get();
        PersonalSongs personal;
        transactor.Read([&](Visit& visit) {
            visit.caller = Accounts::CallerOf(visit.rows, session);
            personal = Songs::Personal(visit, *common);
        });
        return common->With(personal);
    }

    // Needs the visit's database to be set. ServeUnchecked comes here without a caller,
    // ServeInSession with one.
    Value Operate(const Visit& visit, const BackendRequest& request, const Path& path, const Value& value) {
        switch (request.operation) {
            case Read: return TreeReads::Read(visit, path);
            case Exists: return TreeReads::Exists(visit, path);
            case Update: TreeWrites::Update(visit, path, value); break;
            case Set:
            case Remove:
                Require(!request.path.ends_with('/'), "a child's path is empty");
                // A removal is the writing of a null, so a Set with the value null does the same.
                TreeWrites::Apply(visit, {{path, request.operation == Set ? value : Value()}});
                break;
            case Swap:
                // Compares and writes in the same transaction. If the path holds 3, a swap from 3
                // to 4 gives true, and the same swap once more gives false and leaves the 4.
                if (TreeReads::Read(visit, path) != Values::Child(value, "from")) return false;
                TreeWrites::Apply(visit, {{path, Values::Child(value, "to")}});
                return true;
            // Whole numbers only: 1.5 or "1" is refused.
            case Add: Require(value.is_int64(), "there is no number"); return TreeWrites::Add(visit, path, value.get_int64());
            case Upload: FileStore::Upload(visit, request.path, value); break;
            case Address: return Value(FileStore::Address(visit, request.path));
            default: break;
        }
        return {};
    }

    Value CallFunction(const Visit& visit, std::string_view name, const Value& arguments, const std::string& session) {
        if (name == "isCodeFree") return Groups::IsCodeFree(visit, Values::Text(arguments, "code"));
        if (name == "shortLink") return Value(FileStore::ShortLink(visit, arguments));
        // Changes the session's row, which is why ServeInSession holds that row for calls.
        if (name == "addIdProofs") return accounts.AddIdProofs(visit.rows, session, arguments);
        if (name == "openGroup") {
            const auto group = Groups::Open(visit, Values::Text(arguments, "code"));
            return group ? Value(*group) : Value();
        }
        Require(name == "topSongs", "there is no such function");
        Values::Object top;
        // Without a usable count, 0 is asked for. The keys are the ranks "0", "1", "2" and so on,
        // taken from the size before each song is added.
        for (const auto& [song, likes] : Songs::Top(visit, Values::Whole(Values::Child(arguments, "count")).value_or(0))) {
            top.emplace(std::to_string(top.size()), Values::Object{{"path", song}, {"likes", likes}});
        }
        return top;
    }

    // Collects in a read and removes each song in a short write of its own, so that nobody waits
    // for the whole list.
    void RemoveUnlikedSongs() {
        std::vector<std::string> unliked;
        transactor.Read([&](Visit& visit) { unliked = Songs::Unliked(visit); });
        for (const std::string& song : unliked) {
            transactor.Write([&](Visit& visit) {
                const Path path{"publishedSongs", song};
                // Read again, because somebody may have liked the song since it was listed.
                if (Values::Text(visit.Nodes().Read(path), "likes") == "0") TreeWrites::Apply(visit, {{path, nullptr}});
            });
        }
    }
};

// The seeds are planted before the first tidying. A refusal in either comes out as a
// runtime_error, and the object isn't built.
BackendCore::BackendCore(BackendSettings settings) : m_Parts(std::make_unique<Parts>(std::move(settings))) {
    AsCommand([this] { m_Parts->transactor.Write(Seeds::Plant); });
    TidyUp();
}

BackendCore::~BackendCore() = default;

// For callers that want plain text: a packed value is unpacked into the response.
BackendResponse BackendCore::Serve(const BackendRequest& request, const RequestOrigin& origin) {
    PackedText value;
    BackendResponse response = Serve(request, origin, value);
    if (!value.IsEmpty()) response.value = value.Unpacked();
    return response;
}

// Puts a packed value into the JSON without unpacking it: the closing brace is taken off the
// encoded response, then follow the value's key, the packed pieces and a new brace. In that case
// page.body is left without its brace, and page.packed is the whole answer.
BackendPage BackendCore::Post(const BackendRequest& call, const RequestOrigin& origin) {
    PackedText value;
    BackendPage page{.body = Wire::Encode(Serve(call, origin, value)), .type = "application/json"};
    if (value.IsEmpty()) return page;
    page.body.pop_back();
    page.packed.Add(page.body + ",\"value\":");
    for (const PackedText::Piece& piece : value.Pieces()) page.packed.Add(piece);
    page.packed.Add("}");
    return page;
}

BackendResponse BackendCore::Serve(const BackendRequest& request, const RequestOrigin& origin, PackedText& packedValue) {
    const auto start = std::chrono::steady_clock::now();
    std::string tag;
    // The order counts: a sign-in has no session yet, and the two special reads have to be picked
    // out before ServeInSession would serve them the common way.
    BackendResponse response = m_Parts->Answered([&] {
        if (request.operation == SignIn) return Values::InOrder(m_Parts->accounts.SignIn(request, ValueOf(request), origin));
        if (Parts::ReadsShared(request)) {
            const auto copy = m_Parts->ReadShared(request);
            tag = copy->tag;
            // The same tag means that the client already has this copy, so the tag goes back
            // without a value.
            return tag == request.tag ? std::string() : copy->json;
        }
        if (Parts::ReadsAllSongs(request)) {
            packedValue = m_Parts->ReadAllSongs(request);
            return std::string();
        }
        // The enum has to be named here, as plain Get would be the method of this class.
        if (request.operation != EBackendOperation::Get) return m_Parts->ServeInSession(request, origin);
        Require(std::ranges::count(TextPages, request.path) > 0, "there is no such page");
        return Values::InOrder(Value(Get(request.path, origin).body));
    });
    response.tag = std::move(tag);
    // Asked first, so that no path is matched against the rules when nobody keeps a log.
    if (m_Parts->transactor.Settings().log) {
        const auto milliseconds = (std::chrono::steady_clock::now() - start) / std::chrono::milliseconds(1);
        m_Parts->Log(std::string(Wire::Name(request.operation)) + " " + std::string(RowForLog(request)) + " " +
                     std::string(Wire::Name(response.outcome)) + " " + std::to_string(milliseconds) + " ms");
    }
    return response;
}

// Takes no session, so whatever is served here can be had by anyone who knows the target. An
// unknown file or link falls through to the 404 at the end.
BackendPage BackendCore::Get(std::string_view target, const RequestOrigin& origin) {
    const BackendSettings& settings = m_Parts->transactor.Settings();
    target = target.substr(0, target.find('?'));
    if (target == "/health") {
        // Without a network address the answer is "ok" and storage isn't tried.
        const std::string trouble = origin.networkAddress.empty() ? "" : m_Parts->Trouble();
        return trouble.empty() ? BackendPage{.body = "ok"} : BackendPage{503, trouble};
    }
    if (target == "/time") return {.body = TimeText(settings.now())};
    if (target == "/headers") {
        return {.body = boost::json::serialize(Values::Object{{"x-appengine-country", origin.country}}),
                .type = "application/json"};
    }
    if (target.starts_with("/f/")) {
        if (auto file = FileStore::Read(settings, target.substr(3))) return {.body = std::move(file->bytes), .type = file->type};
    }
    if (target.starts_with("/l/")) {
        std::string address;
        // Finding the link's target needs the database, so a failure there becomes a 503 and isn't
        // mistaken for a link that doesn't exist.
        const BackendResponse found = m_Parts->Answered([&] {
            m_Parts->transactor.Read(
                [&](Visit& visit) { address = FileStore::TargetOfLink(visit, target.substr(3), origin.userAgent); });
            return address;
        });
        if (found.outcome != Outcome::Done) return {503, found.error};
        if (!address.empty()) return {302, address};
    }
    return {404, "there is no such page"};
}

std::string BackendCore::UserIdIn(std::string_view accessToken) const { return m_Parts->accounts.UserIdIn(accessToken); }
bool BackendCore::IsDamaged() const { return m_Parts->isDamaged; }

// Lets a caller judge a request before serving it. It looks at path and value but not at the
// session. The shared and packed reads don't count as long, whatever their path.
bool BackendCore::MayTakeLong(const BackendRequest& request) {
    try {
        if (!IsOnTree(request.operation) || Parts::ReadsShared(request) || Parts::ReadsAllSongs(request)) return false;
        return ::MayTakeLong(request, TreeWrites::CheckedPath(request.path), ValueOf(request));
    } catch (const Refusal&) {
        return false;  // it is refused in a moment
    }
}

// Also run by the constructor. The steps are separate transactions, so if one fails, those before
// it remain done.
void BackendCore::TidyUp() {
    AsCommand([this] {
        m_Parts->transactor.RemoveExpired();
        m_Parts->transactor.Write(ChallengeCalendar::Renew);
        const int64_t bytes = FileStore::RemoveOld(m_Parts->transactor.Settings());
        // Sets the stored total to what RemoveOld has found, instead of correcting the old number.
        m_Parts->transactor.Write([&](Visit& visit) { visit.rows.Put(std::string(SideRow::BytesOfFiles), Value(bytes)); });
        if (m_Parts->transactor.Settings().removesUnlikedSongs) m_Parts->RemoveUnlikedSongs();
    });
}

// Looks up no session, sets no caller and keeps no answer for repetitions, so it must not be
// reachable by clients. Reads run in a write transaction here, too.
BackendResponse BackendCore::ServeUnchecked(const BackendRequest& request) {
    return m_Parts->Answered([&] {
        std::string answer;
        m_Parts->transactor.Write([&](Visit& visit) {
            visit.database = request.database;
            answer = Values::InOrder(m_Parts->Operate(visit, request, TreeWrites::CheckedPath(request.path), ValueOf(request)));
        });
        return answer;
    });
}

std::string BackendCore::UserIdOf(std::string_view address) {
    return AsCommand([&] { return m_Parts->accounts.UserIdOf(address); });
}

void BackendCore::SetAdministrator(std::string_view address, const std::string& name) {
    // False means that no account has the address, which becomes an error for the command line.
    AsCommand([&] { Require(m_Parts->accounts.SetAdministrator(address, name), BackendError::NoUser); });
}

void BackendCore::SetPassword(std::string_view address, const std::string& password) {
    AsCommand([&] { Require(m_Parts->accounts.SetPassword(address, password), BackendError::NoUser); });
}

// The set sorts the addresses and drops duplicates. An empty email would sort first and leave no
// stray comma: "", "a" and "b" give "a,b".
std::string BackendCore::CollectedAddresses() {
    std::set<std::string> addresses;
    m_Parts->transactor.Read([&](Visit& visit) {
        const Value providers = visit.Nodes().Read(Path{"signIn"});
        for (const auto& provider : Values::Children(providers)) {
            for (const auto& player : Values::Children(provider.value())) addresses.insert(Values::Text(player.value(), "email"));
        }
    });
    std::string list;
    for (const std::string& address : addresses) list.append(list.empty() ? "" : ",").append(address);
    return list;
}
