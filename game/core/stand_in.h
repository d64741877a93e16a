#pragma once

#include "engine/data/maybe.h"
#include "engine/data/per_run.h"

// The base of a class whose subsystem isn't built yet, and whose real one may be absent, as a pop-up or a screen may.
// Instance() is none, unless a test keeps one alive:  CoinShopPopUp shop;  shop.isOpen = true;
// A test that wants to see calls derives from it, and overrides or mocks them.
template <class T>
class StandIn {
public:
    static Maybe<T> Instance() { return Maybe<T>(static_cast<T*>(s_Own)); }

    StandIn(const StandIn&) = delete;
    virtual ~StandIn() {
        if (s_Own == this) s_Own = nullptr;
    }

protected:
    StandIn() {
        if (!s_Own) s_Own = this;
    }

    static inline constinit StandIn* s_Own = nullptr;
};

// The same for a manager that is always there: without a test's own, Instance() is one with idle answers.
template <class T>
class ResidentStandIn : public StandIn<T> {
public:
    static Maybe<T> Instance() {
        struct Idle : T {
            Idle() {
                if (this->s_Own == this) this->s_Own = nullptr;
            }
        };
        static PerRun<Idle> idle;
        return StandIn<T>::Instance() ? StandIn<T>::Instance() : Maybe<T>(&*idle);
    }
};

// A pop-up that is open when a test or a call says so.
template <class T>
class PopUpStandIn : public StandIn<T> {
public:
    bool isOpen = false;

    bool IsOpen() const { return isOpen; }
    bool IsShowing() const { return isOpen; }  // a real one shows until its closing has ended
};
