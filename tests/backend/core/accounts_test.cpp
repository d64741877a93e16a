/*
 * Checks how people get into accounts: with a password, as a guest or with a provider's token, how
 * guesses are limited, what sessions and devices go on proving, and what the logs may hold. The
 * tests act through a Person, which goes the way of the game's own Backend, or hand requests to
 * server.Core() where they have to choose the request id, the network address or the token
 * themselves. Counts, sessions and passwords build up in the server within a test, so the order of
 * the calls is part of what is checked. Each test runs once for every kind of backend that
 * backend_test.cpp lists.
 */
#include "backend/core/backend_core.h"
#include "tests/backend/core/backend_test.h"
#include "tests/driver/local_issuer.h"

using enum Outcome;
using namespace BackendError;
using testing::HasSubstr;
using testing::Not;

// The account is made with capitals and then used in small letters, so the sign-ins below also
// show that the case of an address does not matter, not even for a letter outside ASCII.
TEST_P(BackendTest, AnAddressAndItsPasswordSignInAndGuessesMeetTheirLimit) {
    Person& anna = Nobody();
    const auto create = [&](std::string_view address, std::string_view password) {
        return anna.Ask(anna.backend, &Backend::CreateUserWithEmail, address, password).error;
    };
    EXPECT_EQ(anna.SignIn("Änna M@pupils.invalid", Password).error, NoUser);
    EXPECT_EQ(create("anna", Password), BadAddress);
    // Five characters are too few, while the six of "123456" further down are enough.
    EXPECT_EQ(create("Änna M@pupils.invalid", "12345"), BadPassword);
    EXPECT_EQ(create("Änna M@pupils.invalid", Password), "");
    const std::string id = anna.Id();
    EXPECT_FALSE(anna.backend.User()->isAnonymous);
    EXPECT_EQ(create("änna m@pupils.invalid", "another one"), AddressInUse);
    // The refused creation leaves nobody signed in, although Anna's own account was open just
    // before it.
    EXPECT_FALSE(anna.backend.User());

    // Eleven successes are one more than the ten guesses allowed below. If a right password
    // counted as a try, the loop after this one would meet the limit too early.
    for (int start = 0; start < 11; ++start) EXPECT_EQ(anna.SignIn("änna m@pupils.invalid", Password).outcome, Done);
    for (int guess = 0; guess < 10; ++guess) EXPECT_EQ(anna.SignIn("änna m@pupils.invalid", "guessed").error, WrongPassword);
    // After ten wrong guesses even the right password is refused, so whoever guesses cannot tell
    // when they have hit it. Fifteen minutes later it works again and opens the same id as before.
    EXPECT_EQ(anna.SignIn("änna m@pupils.invalid", Password).error, TooManyTries);
    player.StayAway(TimeSpan::FromMinutes(15));
    EXPECT_EQ(anna.SignIn("änna m@pupils.invalid", Password).outcome, Done);
    EXPECT_EQ(anna.Id(), id);

    server.Core().SetPassword("änna m@pupils.invalid", "a new one");
    // A new password ends the sessions opened with the old one: this read still goes out under
    // Anna's sign-in and is turned away.
    EXPECT_EQ(anna.Read("songPacks").error, NoSession);
    EXPECT_EQ(anna.SignIn("änna m@pupils.invalid", Password).error, WrongPassword);
    EXPECT_EQ(anna.SignIn("änna m@pupils.invalid", "a new one").outcome, Done);

    BackendRequest creation{EBackendOperation::SignIn, "create", R"({"address":"ben@example.org","password":"123456"})"};
    // The request id marks a repetition. The second pass sends the same id and gets Done again
    // instead of AddressInUse, so a client that missed the first answer can ask again. The same
    // content under a new id is a creation of its own and fails.
    creation.id = "repeated, since its answer was lost";
    for (int tries = 0; tries < 2; ++tries) EXPECT_EQ(server.Core().Serve(creation, {}).outcome, Done);
    creation.id = "another Ben's";
    EXPECT_EQ(server.Core().Serve(creation, {}).error, AddressInUse);
}

// Addresses are compared in a folded form, and this fixes how far the folding goes: a vowel sign
// keeps two names apart, while different encodings of one name, or marks that are commonly left
// out, lead to one account.
TEST_P(BackendTest, NamesThatDifferByAVowelSignAreTwoChildrens) {
    Person& pupil = Nobody();
    const auto addressOf = [](std::string_view name) { return Join(name, "@pupils.invalid"); };
    const auto create = [&](std::string_view name) {
        return pupil.Ask(pupil.backend, &Backend::CreateUserWithEmail, addressOf(name), Password).error;
    };
    // Gives the empty string when the sign-in fails, so a comparison with "" asks whether the
    // account can be opened at all.
    const auto idOf = [&](std::string_view name) {
        return pupil.SignIn(addressOf(name), Password).IsDone() ? pupil.Id() : std::string();
    };
    const std::string kamal = "कमल", kamala = "कमला", karan = "करण", kiran = "किरण";
    EXPECT_EQ(create(kamal), "");
    EXPECT_EQ(idOf(kamala), "") << "or the same password would open another child's account";
    EXPECT_EQ(create(kamala), "");
    EXPECT_NE(idOf(kamal), idOf(kamala));
    EXPECT_EQ(create(kamala), AddressInUse);

    const std::pair<const char*, const char*> same[] = {
        {"\u0b95\u0bca\u0b9f\u0bbf", "\u0b95\u0bc6\u0bbe\u0b9f\u0bbf"},  // one sign, or its two halves
        {"\u0645\u062d\u0645\u0651\u062f", "\u0645\u062d\u0645\u062f"},  // Arabic, with and without a sign that most leave out
        {"Zo\u00eb", "Zoe\u0308\ufe0f"}};                                // with what a keyboard's pictures leave behind
    for (const auto& [name, otherwise] : same) {
        EXPECT_EQ(create(name), "");
        // Needed before the next line, which would also hold if both sign-ins failed and gave two
        // empty strings.
        EXPECT_NE(idOf(name), "");
        EXPECT_EQ(idOf(name), idOf(otherwise));
    }
}

// Limits by network address have to leave room for many pupils who share one. Guest sign-ins and
// failed sign-ins are counted apart: the address has used up its guests when the passwords begin,
// and those still work.
TEST_P(BackendTest, AWholeSchoolSignsInBehindOneAddress) {
    const BackendRequest anonymous{EBackendOperation::SignIn, "anonymous"},
        right{EBackendOperation::SignIn, "password", R"({"address":"ben@example.org","password":"123456"})"},
        wrong{EBackendOperation::SignIn, "password", R"({"address":"nobody@example.org","password":"123456"})"};
    server.CreateAccount("ben@example.org", "123456");
    const auto errorOf = [&](const BackendRequest& request, const char* address) {
        return server.Core().Serve(request, {address}).error;
    };
    // The thousandth guest still gets in and the next one does not. ASSERT ends the test at the
    // first failure instead of reporting each further pass.
    for (int pupil = 0; pupil < 1000; ++pupil) ASSERT_EQ(errorOf(anonymous, "10.0.0.1"), "");
    EXPECT_EQ(errorOf(anonymous, "10.0.0.1"), TooManyTries);
    EXPECT_EQ(errorOf(anonymous, "10.0.0.2"), "");

    // One more success than the 300 failures that are allowed, so counting successes would make
    // the next loop fail early.
    for (int pupil = 0; pupil < 301; ++pupil) ASSERT_EQ(errorOf(right, "10.0.0.1"), "");
    for (int guess = 0; guess < 300; ++guess) ASSERT_EQ(errorOf(wrong, "10.0.0.1"), NoUser);
    EXPECT_EQ(errorOf(wrong, "10.0.0.1"), TooManyTries);
    // Ben has signed in from this address before, so its used-up failures do not stop him. Mia,
    // whose account is new, has not: she is refused here, even with the right password, and gets
    // in from another address.
    EXPECT_EQ(errorOf(right, "10.0.0.1"), "") << "or one who guesses would lock the school out";
    server.CreateAccount("mia@example.org", "123456");
    const BackendRequest newcomer{EBackendOperation::SignIn, "password", R"({"address":"mia@example.org","password":"123456"})"};
    EXPECT_EQ(errorOf(newcomer, "10.0.0.1"), TooManyTries);
    EXPECT_EQ(errorOf(newcomer, "10.0.0.2"), "");
}

// Guesses are counted apart for a device on which the account has been opened before. The
// stranger's ten use up the tries of other devices, and Anna's tablet still has its own.
TEST_P(BackendTest, WhoeverGuessesElsewhereLocksNobodyOutOfTheOwnDevice) {
    SignedIn("anna", "annas tablet");
    Person& stranger = Nobody("a strangers");
    for (int guess = 0; guess < 10; ++guess) EXPECT_EQ(stranger.SignIn("anna@example.org", "guessed").error, WrongPassword);
    EXPECT_EQ(stranger.SignIn("anna@example.org", Password).error, TooManyTries);
    // A second Person on the same device name, so it starts signed out but on a tablet that the
    // server has seen with this account.
    Person& anna = Nobody("annas tablet");
    anna.backend.keepsSession = false;  // as on a classroom device
    // Nine stay one below the limit of ten, so the right password after them must still pass.
    for (int guess = 0; guess < 9; ++guess) EXPECT_EQ(anna.SignIn("anna@example.org", "mistyped").error, WrongPassword);
    EXPECT_EQ(anna.SignIn("anna@example.org", Password).error, "");
}

// A device that has proven an account may go on changing that account's songs as a guest. The
// proof has to survive the renewal of a session but not a change of the password.
TEST_P(BackendTest, ANewPasswordTakesAnAccountsSongsBackFromWhoKnewTheOldOne) {
    const std::string song = "publishedSongs/Sunrise";
    Person& anna = SignedIn("anna", "stolen tablet");
    ASSERT_EQ(anna.Update(song, SongBy(anna.Id(), "Sunrise")), Done);
    Person& thief = Anonymous("stolen tablet");
    ASSERT_EQ(thief.Set(song + "/userName", "Anna B"), Done);
    player.StayAway(TimeSpan::FromHours(1));  // a renewed session keeps what it has proven
    ASSERT_EQ(thief.Set(song + "/userName", "Anna C"), Done);

    server.Core().SetPassword("anna@example.org", "a new one");
    EXPECT_EQ(thief.Set(song + "/userName", "Anna D"), Denied);
    // A fresh guest session on the same tablet gains nothing either, as the old proof counts no
    // more.
    EXPECT_EQ(Anonymous("stolen tablet").Remove(song), Denied);
    Person& owner = Nobody("stolen tablet");
    EXPECT_EQ(owner.SignIn("anna@example.org", "a new one").error, "");
    EXPECT_EQ(Anonymous("stolen tablet").Remove(song), Done) << "the device proves it anew";
}

// Tokens are sent over a bare line, past Backend, which would renew or replace them by itself.
TEST_P(BackendTest, ForgedExpiredAndForeignTokensOpenNothing) {
    // Signs in a new guest at the given backend and takes one field of the answer, so each call
    // yields a token of another session.
    const auto tokenOf = [](TestBackend& of, std::string_view field) {
        return std::string(
            JsonDocument(of.Core().Serve({EBackendOperation::SignIn, "anonymous"}, {}).value).Root()[field].Text());
    };
    const auto line = server.OpenLine();
    const auto errorWith = [&](const std::string& token, EBackendOperation operation = EBackendOperation::Exists) {
        // The number ties the answer to the call. Each call is answered before the next is sent,
        // so 1 can be used again and again.
        line->Send(1, {.operation = operation, .path = "songPacks", .token = token});
        return line->Receive(1).at(0).response.error;
    };
    const std::string good = tokenOf(server, "accessToken"), ended = tokenOf(server, "accessToken");
    std::string prolonged = good;
    // Changes one character before the last dot and leaves what follows it as it was, so the two
    // no longer fit together.
    ++prolonged[prolonged.rfind('.') - 12];
    TestBackend another;
    EXPECT_EQ(errorWith(good), "");
    // Signing out ends this token's session. The same string is expected to fail in the list
    // below, though its time is not over.
    EXPECT_EQ(errorWith(ended, EBackendOperation::SignOut), "");
    for (const std::string& token :
         {std::string(), prolonged, good.substr(0, good.rfind('.')), ended, tokenOf(another, "accessToken"),
          tokenOf(server, "idProof"), tokenOf(server, "renewalToken")}) {
        EXPECT_EQ(errorWith(token), NoSession) << token;
    }
    // An altered token must not name a user, or calls could be counted against somebody who never
    // made them.
    EXPECT_EQ(server.Core().UserIdIn(prolonged), "") << "nobody may use up another's turns";
    player.StayAway(TimeSpan::FromHours(1));
    // A genuine token that is too old gets an error of its own, unlike the bad ones above, and
    // still tells whose it was.
    EXPECT_EQ(errorWith(good), TokenExpired);
    EXPECT_NE(server.Core().UserIdIn(good), "");
}

// Follows one tablet through a guest, an account, a sign-out and a classroom sign-in. People with
// the same device name share what that device keeps.
TEST_P(BackendTest, ASessionRenewsItselfAndAGuestKeepsItsAccountUntilAnotherSignIn) {
    const std::string guest = Anonymous("tablet").Id();
    player.StayAway(TimeSpan::FromDays(399));
    EXPECT_EQ(Anonymous("tablet").Id(), guest);

    Person& anna = SignedIn("anna", "tablet");
    EXPECT_THAT(anna.backend.User()->ownIds, testing::UnorderedElementsAre(guest, anna.Id()));
    const std::string coins = "users/" + anna.Id() + "/Coins";
    player.StayAway(TimeSpan::FromHours(3));
    // The token has run out by now, and both writes are made without waiting. They must wait for
    // the renewal and then arrive in order, or the older "1" would be what stays.
    anna.backend.Default().Set(coins, "1", {});
    anna.backend.Default().Set(coins, "2", {});
    EXPECT_EQ(anna.Text(coins), "2");

    // The server's hour may be over before the device's.
    server.intercept = [old = server.calls.back().token](const BackendRequest& call) {
        // The old token is copied when the lambda is made, so only calls that still carry it are
        // refused. Calls with a renewed token give nullopt and go on to the server.
        return call.token == old ? std::optional(BackendResponse{Denied, "", std::string(TokenExpired)}) : std::nullopt;
    };
    anna.backend.Default().Set(coins, "3", {});
    anna.backend.Default().Set(coins, "4", {});
    EXPECT_EQ(anna.Text(coins), "4");

    anna.backend.SignOut();
    // Signing out drops the kept session, so there is nothing to sign in with again, and the next
    // guest is a new account.
    EXPECT_EQ(anna.Ask(anna.backend, &Backend::SignInAgain).outcome, Denied);
    EXPECT_NE(Anonymous("tablet").Id(), guest);

    Person& pupil = Nobody("tablet");
    pupil.backend.keepsSession = false;
    pupil.SignIn("anna@example.org", Password);
    // Without a kept session the pupil gets no hold on the guest's account that this tablet has
    // proven. The line after it shows that the proof itself is still there for the tablet's next
    // guest.
    EXPECT_THAT(pupil.backend.User()->ownIds, testing::ElementsAre(pupil.Id()));
    EXPECT_THAT(Anonymous("tablet").backend.User()->ownIds, testing::Contains(guest));
}

// A provider's token is accepted only with the right signature, audience, time, issuer and nonce.
// Each is spoilt alone, so a check that is missing shows up by itself.
TEST_P(BackendTest, AProvidersTokenCountsOnlyWhenAllOfItHolds) {
    Person& anna = Nobody();
    const auto outcomeOf = [&](const ProviderCredential& credential) {
        return anna.Ask(anna.backend, &Backend::SignInWithCredential, credential).outcome;
    };
    // Six sign-ins with the subject "1234" must leave three ids: the same one at each provider's
    // second start, and another for each provider.
    std::set<std::string> ids;
    for (const std::string_view provider : {SignInWay::Google, SignInWay::Facebook, SignInWay::Apple}) {
        SCOPED_TRACE(provider);
        for (int start = 0; start < 2; ++start) {
            ASSERT_EQ(outcomeOf(server.Issue(provider, "1234", "Anna")), Done);
            ids.insert(anna.Id());
        }
        EXPECT_EQ(anna.backend.User()->displayName, "Anna");

        const LocalIssuer::Claims good{.provider = std::string(provider),
                                       .subject = "1234",
                                       .rawNonce = "once",
                                       .expires = Clock::UtcNow().ticks + Ticks::Hour};
        // Facebook gets only the first three cases, as issuer and nonce are not tried with it. All
        // start as copies of the good claims.
        std::vector<LocalIssuer::Claims> bad(provider == SignInWay::Facebook ? 3 : 6, good);
        bad[0].isForged = true;
        bad[1].audience = "another app";
        // Takes off the hour that was added above, so the token runs out at the moment it was
        // made.
        bad[2].expires -= Ticks::Hour;
        if (bad.size() > 3) bad[3].issuer = "https://example.org", bad[4].rawNonce = "another", bad[5].rawNonce = "";
        // The control: the unspoilt claims pass, so each refusal below comes from the one thing
        // that was changed. The number printed with a failure is the index in bad.
        EXPECT_EQ(outcomeOf({provider, LocalIssuer::Token(good), "once"}), Done);
        for (const auto& claims : bad)
            EXPECT_EQ(outcomeOf({provider, LocalIssuer::Token(claims), "once"}), Denied) << &claims - bad.data();
    }
    EXPECT_EQ(ids.size(), 3u);

    const std::string token = server.Issue(SignInWay::Google, "1234").token,
                      noAlgorithm = "eyJhbGciOiJub25lIiwia2lkIjoibG9jYWwta2V5In0";
    // Swaps the first part and cuts off the signature but keeps both dots: from "aa.bb.cc" it
    // takes ".bb.", four characters from index 2.
    EXPECT_EQ(outcomeOf({SignInWay::Google, noAlgorithm + token.substr(token.find('.'), token.rfind('.') - token.find('.') + 1)}),
              Denied);
    EXPECT_EQ(outcomeOf({SignInWay::Apple, server.Issue(SignInWay::Apple, "1234").token, ""}), Denied);
    // With nothing set but how to fetch, there is no audience to compare with, and the token must
    // be refused rather than let through.
    EXPECT_FALSE(ProviderCheck({.fetch = LocalIssuer::Settings().fetch}).Check({"Google", token}, Clock::UtcNow().ticks));
}

// "Banana" goes in as a value, as a key, as the start of a path and as a function's name, so each
// way into the log is tried with the same word.
TEST_P(BackendTest, TheLogTellsOfNobodyButTheAdministratorWhoReadsAPlayer) {
    Person& anna = SignedIn("anna");
    anna.Set("users/" + anna.Id() + "/PlayerName", "Banana");
    anna.Set("playerSocial/playerNames/Banana", "");
    anna.Read("Banana/../" + anna.Id());
    anna.Call("Banana", {});
    // Taken before anybody else makes a call, so it is Anna's token.
    const std::string token = server.calls.back().token;
    Nobody().SignIn("anna@example.org", "a wrong guess");
    Administrator().Read("users/" + anna.Id());

    const std::string log = server.LogText();
    EXPECT_THAT(log, HasSubstr("Set users/{uid}/* Done"));
    // Here the reader is named, while the player whose data is read stays a placeholder.
    EXPECT_THAT(log, HasSubstr("Head of Music reads users/{uid}"));
    for (const std::string& secret :
         std::vector<std::string>{std::string(Password), "guess", "example.org", "127.0", "Banana", anna.Id(), token}) {
        EXPECT_THAT(log, Not(HasSubstr(secret)));
        EXPECT_FALSE(player.HasLogged(secret));
    }
}
