-- A character is a shape, and a picture that it wears.
Model "cup" {{lathe = {0, 0, 0.7, 0, 0.9, 1.5, 0.78, 1.5, 0.62, 0.12, 0, 0.12}, steps = 24, color = "#ffffff"}}
Material "plain" {color = "#ffffff"}
Add(MeshRenderer "main" {mesh = asset ":cup", sharedMaterials = {asset ":plain"}})
