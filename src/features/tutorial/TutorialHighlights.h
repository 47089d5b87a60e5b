#pragma once

#include "engine/Geometry.h"
#include "features/tutorial/TutorialXML.h"

namespace engine {
class SceneObject;
}

// Commands that point at something and wait for the player.

namespace corvane {

class CharacterBillboard;

enum class Placement { Left, Right, Top, Bottom };
constexpr std::pair<Placement, std::string_view> placementNames[] = {
    {Placement::Left, "left"}, {Placement::Right, "right"}, {Placement::Top, "top"}, {Placement::Bottom, "bottom"}};
constexpr const auto& XmlNames(Placement) { return placementNames; }

/// `Rectangle` and `Circle` look the same.
enum class SpotlightType { Rectangle, Circle, InputBlocker };
constexpr std::pair<SpotlightType, std::string_view> spotlightTypeNames[] = {
    {SpotlightType::Rectangle, "rectangle"},
    {SpotlightType::Circle, "circle"},
    {SpotlightType::InputBlocker, "inputblocker"}};
constexpr const auto& XmlNames(SpotlightType) { return spotlightTypeNames; }

enum class EntityTeamType { Player, Enemy };
constexpr std::pair<EntityTeamType, std::string_view> entityTeamNames[] = {{EntityTeamType::Player, "player"},
                                                                           {EntityTeamType::Enemy, "enemy"}};
constexpr const auto& XmlNames(EntityTeamType) { return entityTeamNames; }

/// Parses texts such as "10,-5". Returns (0, 0) for anything else.
engine::Vec2 parseCoordString(const std::string& text);

/// Common options of all highlights.
struct TutorialCommand_Highlight : TutorialCommandBase {
  std::string buttonTextID, tooltipTextID;
  bool hideTooltipArrow = false;
  Placement tooltipPlacement = Placement::Top;
  std::string tooltipOffset = "0,0";
  bool showArrow = true;
  Placement arrowPlacement = Placement::Bottom;
  float duration = 0;
  bool showSpotlight = false;
  SpotlightType spotlightType = SpotlightType::Rectangle;
  std::string spotlightRadius = "10", spotlightOffset = "0,0";
  void Describe(Fields& f) override;

 protected:
  /// Shows arrows at all boxes and the text beside the first.
  void Explain(TutorialInstance& run, const std::vector<engine::Rect>& things, bool waitsForButton) const;
};

/// Highlights an element of a screen or dialog.
struct TutorialCommand_HighlightUIElement final : TutorialCommand_Highlight {
  enum class HideConditionType { SelectElement, SelectButton };

  std::string elementID, highlightOnlyElementID, forHeroKey, fromRootElement;
  TutorialFlag exactMatch, trackPosition{"on_by_default"}, skipIfNoElement, allowCharacterTaps;
  HideConditionType hideCondition = HideConditionType::SelectElement;
  TutorialFlag hideTarget;
  std::string billboardForHero;
  bool forceScroll = false;

  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance& run) const override;
  bool IsOver(TutorialInstance& run) const override;

 private:
  engine::SceneObject* FindElement(const std::string& name) const;
  bool Show(TutorialInstance& run) const;
};
constexpr std::pair<TutorialCommand_HighlightUIElement::HideConditionType, std::string_view> elementHideNames[] = {
    {TutorialCommand_HighlightUIElement::HideConditionType::SelectElement, "selectelement"},
    {TutorialCommand_HighlightUIElement::HideConditionType::SelectButton, "selectbutton"}};
constexpr const auto& XmlNames(TutorialCommand_HighlightUIElement::HideConditionType) { return elementHideNames; }

/// Highlights units of the current battle.
struct TutorialCommand_HighlightEntity final : TutorialCommand_Highlight {
  enum class HideConditionType { SelectEntity, SelectButton };

  EntityTeamType entityTeam = EntityTeamType::Player;
  std::vector<std::string> entitySpawner;  ///< positions; position 1 if empty
  std::string characterID;
  HideConditionType hideCondition = HideConditionType::SelectEntity;
  std::string arrowLocator;

  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance& run) const override;
  bool IsOver(TutorialInstance& run) const override;

 private:
  std::vector<CharacterBillboard*> FindMarkers() const;
  bool Show(TutorialInstance& run) const;
};
constexpr std::pair<TutorialCommand_HighlightEntity::HideConditionType, std::string_view> entityHideNames[] = {
    {TutorialCommand_HighlightEntity::HideConditionType::SelectEntity, "selectentity"},
    {TutorialCommand_HighlightEntity::HideConditionType::SelectButton, "selectbutton"}};
constexpr const auto& XmlNames(TutorialCommand_HighlightEntity::HideConditionType) { return entityHideNames; }

/// Returns the billboard of the first unit of this kind in either team, or null.
CharacterBillboard* MarkerOf(std::string_view heroKey);

/// Shows a text. Without a duration it always has a button.
struct TutorialCommand_ShowTooltip final : TutorialCommandBase {
  float duration = 0;
  std::string position, tooltipTextID, buttonTextID;

  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance& run) const override;
};

}  // namespace corvane
