/*
 * Translates state types to and from the names used in the data and converts a state's text
 * parameters to numbers and flags. Both translations go through one table and throw for what it
 * doesn't name.
 */
#include "Info/StateBundleInfo.h"

#include "base/Find.h"

namespace Kesk::Vorxen::Database::Info {

namespace {

// The position of a name is the value of its Type, so ATTACK is 0 and STUN is 1. The empty text
// fills position 62, which the enum skips, and keeps NOLOGIC at 63.
constexpr const wchar_t* StateNames[] = {L"ATTACK", L"STUN", L"MAKESTUN", L"DOWN", L"FLIED", L"KNOCKBACK", L"MOVE",
    L"STEP", L"CHARGE", L"INVINCIBLE", L"DESTROY", L"LESSMP", L"INCSTAT", L"GHOST", L"DAMAGE", L"MAGICAMR", L"RESIST",
    L"IMMUNE", L"DOT", L"PASSABLE", L"HATE", L"SELFHEAL", L"AREAHEAL", L"CLEAR", L"REGENHP", L"REGENMP",
    L"RESURRECTION", L"WEAKEN", L"ROOT", L"SLEEP", L"SLOW", L"FREEZE", L"BLIND", L"ZOMBIE", L"CRIATK", L"CRIMAGIC",
    L"CRIRUSH", L"TAUNT", L"MINIMIZE", L"IGNOREDMG", L"REFLECTION", L"DEVINESHD", L"DEFENCE", L"CAMPFIRE",
    L"IGNORESTUN", L"DESTROYENEMY", L"CREATENPC", L"CREATEOBJECT", L"CREATEPROJECTILE", L"SPREADHATE", L"INCLIFE",
    L"CHANGEACTION", L"MORPH", L"REVERSECMD", L"INVISIBLE", L"RESETCOOLDOWN", L"ADDBUFFWHENHIT", L"ADDBUFFWHENHITTED",
    L"INCSKILLLEVEL", L"REVIVE", L"DETECTINVISIBLE", L"IGNORESTATE", L"", L"NOLOGIC"};

}

StateInfo::Type StateInfo::StringToType(std::wstring_view name) {
    auto found = std::ranges::find(StateNames, name);
    // An empty name would match the empty text at position 62, so it is refused on its own.
    if (name.empty() || found == std::end(StateNames))
        throw Fail(L"[StateInfo::StringToType] Wrong state type [%s]", name);
    return Type(found - StateNames);
}

std::wstring StateInfo::TypeToString(Type type) {
    // The range is checked first, as the table is read with the type as index.
    if (type < 0 || type > NOLOGIC || !*StateNames[type])
        throw Fail(L"[StateInfo::TypeToString] Wrong state type [%d]", type);
    return StateNames[type];
}

const std::wstring& Parameters::text(const std::wstring& key) const { return FindOrEmpty(*this, key); }

float Parameters::num(const std::wstring& key, float missing) const {
    return contains(key) ? StringUtil::ToFloat(text(key)) : missing;
}

int32_t Parameters::integer(const std::wstring& key, int32_t missing) const {
    return contains(key) ? StringUtil::ToInt(text(key)) : missing;
}

bool Parameters::flag(const std::wstring& key) const { return StringUtil::ToBool(text(key)); }

}
