/*
 * Messages that bring objects onto a stage, change them and take them away, together with the
 * command a player sends to act. The Create messages introduce an object under a serial number,
 * and the later ones refer to it by a serial alone, so a receiver has to remember which object a
 * serial stands for. Positions and directions travel as vectors in the same message as the change
 * they go with.
 */
#pragma once

#include "net/protocol/PlayerRecords.h"
#include "net/protocol/StageRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Stage::ToServer {

struct Command {
    /* The numbers have gaps: AttackA is 3, AttackB 5, AttackBReleased 6, DownAttack 7 and Cast 9.
       A new code needs an explicit value, or it shifts the unnumbered ones after it. */
    enum Code : int32_t { Move, Dash, Stop, AttackA, AttackB = 5, AttackBReleased, DownAttack, Cast = 9, Other = 30 };

    static constexpr auto TypeName = L"Command";
    int32_t command = 0, direction = 0;

    void Fields(auto& f) {
        f(L"command", command);
        f(L"direction", direction);
    }
};

}

namespace Kesk::Vorxen::Net::Protocol::Stage::FromServer {

struct CreatePlayer {
    /* An element of Equipments. It has its own Fields, so a visitor that walks the list can treat
       an element like any other record. */
    struct Equipment {
        static constexpr auto TypeName = L"CreatePlayer::Equipment";
        uint16_t Position = 0;
        uint32_t ItemHash = 0;
        int64_t Instance = 0;

        void Fields(auto& f) {
            f(L"Position", Position);
            f(L"ItemHash", ItemHash);
            f(L"Instance", Instance);
        }
    };

    static constexpr auto TypeName = L"CreatePlayer";
    uint32_t playerserial = 0, classtype = 0;
    std::wstring charactername;
    uint16_t level = 0, pvpLevel = 0;
    Math::Vector3 position, direction;
    float hp = 0;
    uint16_t team = 0;
    std::vector<Equipment> Equipments;
    /* Bare numbers, without the Position and Instance that an Equipment has. */
    std::vector<uint32_t> PassiveItems;
    std::vector<StateFlag> stateflags;
    bool shopping = false;
    std::vector<StageLocation> stageLicenses;
    uint8_t lives = 0;
    int32_t CharacterStateFlags = 0;

    /* The visitor learns of a member only through this list. A new member without a line here
       stays at its default on the receiving side, and moving a line changes the order in which
       fields are handed over. */
    void Fields(auto& f) {
        f(L"playerserial", playerserial);
        f(L"classtype", classtype);
        f(L"charactername", charactername);
        f(L"level", level);
        f(L"pvpLevel", pvpLevel);
        f(L"position", position);
        f(L"direction", direction);
        f(L"hp", hp);
        f(L"team", team);
        f(L"Equipments", Equipments);
        f(L"PassiveItems", PassiveItems);
        f(L"stateflags", stateflags);
        f(L"shopping", shopping);
        f(L"stageLicenses", stageLicenses);
        f(L"lives", lives);
        f(L"CharacterStateFlags", CharacterStateFlags);
    }
};

struct CreateNonPlayer {
    static constexpr auto TypeName = L"CreateNonPlayer";
    /* Here charactername is a number, whereas in CreatePlayer it is the text of the name. */
    uint32_t objectserial = 0, charactername = 0;
    uint16_t level = 0;
    Math::Vector3 position, direction;
    float hp = 0;
    uint16_t team = 0;

    void Fields(auto& f) {
        f(L"objectserial", objectserial);
        f(L"charactername", charactername);
        f(L"level", level);
        f(L"position", position);
        f(L"direction", direction);
        f(L"hp", hp);
        f(L"team", team);
    }
};

struct CreateProjectile {
    static constexpr auto TypeName = L"CreateProjectile";
    uint32_t objectserial = 0, tilename = 0;
    Math::Vector3 position, direction, targetpos;
    /* A second number beside objectserial. The two are separate fields and must not be mixed up
       when filling the message. */
    uint32_t serial = 0;
    std::wstring owner;

    void Fields(auto& f) {
        f(L"objectserial", objectserial);
        f(L"tilename", tilename);
        f(L"position", position);
        f(L"direction", direction);
        f(L"targetpos", targetpos);
        f(L"serial", serial);
        f(L"owner", owner);
    }
};

struct CreateStaticObject {
    static constexpr auto TypeName = L"CreateStaticObject";
    /* All three are numbers: objectname is no text, and objecttype is visited after it. */
    uint32_t objectserial = 0, objectname = 0, objecttype = 0;
    Math::Vector3 position, direction;

    void Fields(auto& f) {
        f(L"objectserial", objectserial);
        f(L"objectname", objectname);
        f(L"objecttype", objecttype);
        f(L"position", position);
        f(L"direction", direction);
    }
};

struct DestroyObject {
    static constexpr auto TypeName = L"DestroyObject";
    uint32_t Serial = 0, Type = 0;
    /* False by default, so a sender has to ask for a silent removal. */
    bool Silent = false;

    void Fields(auto& f) {
        f(L"Serial", Serial);
        f(L"Type", Type);
        f(L"Silent", Silent);
    }
};

struct ChangeAction {
    static constexpr auto TypeName = L"ChangeAction";
    uint32_t objectserial = 0, animation = 0;
    /* The label in Fields repeats the spelling of positoin. A visitor that matches by label relies
       on it, so both ends have to agree on any change. */
    Math::Vector3 positoin, direction;
    float param = 0;

    void Fields(auto& f) {
        f(L"objectserial", objectserial);
        f(L"animation", animation);
        f(L"positoin", positoin);
        f(L"direction", direction);
        f(L"param", param);
    }
};

struct ChangeColState {
    static constexpr auto TypeName = L"ChangeColState";
    uint32_t objectserial = 0;
    bool collision = false;
    /* Sent along with the new state, so the receiver knows where the object stood when its
       collision changed. */
    Math::Vector3 position;

    void Fields(auto& f) {
        f(L"objectserial", objectserial);
        f(L"collision", collision);
        f(L"position", position);
    }
};

struct ChangeStatus {
    /* Single bits that can be combined in flag: a critical heavy hit is 0x1 | 0x20, which is 0x21.
       Test for one with & and not with ==, since others may be set at the same time. */
    enum Flag : uint32_t { Critical = 0x1, Heavy = 0x20, Miss = 0x80, ResetsCoolDowns = 0x100, NoNumber = 0x8000000 };

    static constexpr auto TypeName = L"ChangeStatus";
    uint32_t objectserial = 0;
    Math::Vector3 position, direction;
    float hp = 0, mp = 0;
    /* Who and what caused the change are two numbers, followed by the Flag bits and a count. All
       of them are visited even when they are 0. */
    uint32_t bywhom = 0, bywhat = 0, flag = 0, airComboCount = 0;

    void Fields(auto& f) {
        f(L"objectserial", objectserial);
        f(L"position", position);
        f(L"direction", direction);
        f(L"hp", hp);
        f(L"mp", mp);
        f(L"bywhom", bywhom);
        f(L"bywhat", bywhat);
        f(L"flag", flag);
        f(L"airComboCount", airComboCount);
    }
};

struct ChangeStage {
    static constexpr auto TypeName = L"ChangeStage";
    uint32_t serial = 0, id = 0, level = 0;

    void Fields(auto& f) {
        f(L"serial", serial);
        f(L"id", id);
        f(L"level", level);
    }
};

struct Notice {
    static constexpr auto TypeName = L"Notice";
    uint32_t serial = 0;
    /* Text here, though the id in ChangeStage is a number. */
    std::wstring id;
    Math::Vector3 position, direction;
    /* Values that go with the id; their number is not fixed by this type, so check the size before
       taking one by index. */
    std::vector<std::wstring> parameters;

    void Fields(auto& f) {
        f(L"serial", serial);
        f(L"id", id);
        f(L"position", position);
        f(L"direction", direction);
        f(L"parameters", parameters);
    }
};

}
