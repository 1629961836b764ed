#pragma once
#include <cstdint>

// Numbers of the texts that many windows show.
namespace Texts {
constexpr int32_t notClaimable = -3703, mayNotGo = -3608, sweptToday = -3402, noMoreToday = -2722, tooFewPoints = -2638,
                  conditionsNotMet = -2222, highestLevel = -2220, tooPoor = -1407, bagFull = -1406,
                  itemIsMissing = -1405, topLevel = -1353, notBegun = -1221, level = 10006, timeLeft = 10020,
                  noneLeft = 10024, purchased = 10037, askToBuy = 10039, ok = 10063, cancel = 10064, allBought = 10130,
                  unranked = 10138, noneLeftToday = 10162, minutes = 10255, leavesIn = 18060, vacant = 18061,
                  claim = 20025, notActive = 20030, finishAtOnce = 150011, opensOnDay = 20040, rises = 20059,
                  askToDraw = 20083, askToInvest = 20085, howToGet = 21477, askToUse = 101225, preparation = 110050,
                  bossAppeared = 130074, bossKilled = 130075, freeOfCharge = 190019, notYetOpen = 200141,
                  noTarget = 200143, rechargeFirst = 215189, chestIsClosed = 215289, askToGiveUp = 215342,
                  privilegeTooLow = 215343, tomorrow = 215353, askToRefresh = 215356, ended = 215446,
                  askToExchange = 215518, privilegeNeeded = 215524, askToLoseReward = 1016225;
// Texts that are written in the code and not in the language table, because not every package has them in its table.
constexpr const char *noLongerHere = "它已经不在这里了", *wareHasChanged = "商品已经更换，请重新选择",
                     *newDay = "新的一天开始了，次数已经恢复";
}  // namespace Texts
