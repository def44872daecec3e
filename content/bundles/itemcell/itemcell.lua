Template "ItemCellItem" {rect = {w = 48, h = 48}, Image {sprite = ui "flat", color = paint "mist", raycastTarget = false}}
