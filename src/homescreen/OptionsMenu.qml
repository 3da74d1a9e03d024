import Tavu.HomeScreen
import Tavu.Ui

EntryMenu {
    onAboutToShow: entries = HomeMenu.entries()
    onChosen: door => Openers.open(door)
}
